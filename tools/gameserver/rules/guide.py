"""How far the player has come in the guide, and what the tutorial fight earns."""
from kit import *
from rules.formation import set_line_up
from rules.heroes import owned

SKIPPED = 999
AFTER_TUTORIAL = 200  # group
AFTER_WELCOME, AFTER_FIRST_WIN, AFTER_RECRUIT = (200, 4), (220, 1), (230, 1)  # group and step
FIRST_STAGE, LAST_GUIDED_STAGE = 10101, 10102
FIRST_HEROES, TUTORIAL_GEMS = (10093, 10182), 100


def steps_of(group):
    return len(table("BeginnersGuideTemplateVO").where(groupID=group))


def is_marker(group, step):
    """The client also reports where a newcomer is within a step, as a number that is no step."""
    return step != SKIPPED and step > steps_of(group) + 1


def welcome(game):
    game.give_all([(Kind.Hero, id, 1) for id in FIRST_HEROES])
    set_line_up(game, {at: hero["key"] for at, hero in enumerate(owned(game), 1)})


@rule
def CG_Sync_Newguide(game, request):
    saved = game.fields("GC_Load_Newguide")
    goes_back = request.step < AFTER_TUTORIAL <= saved["step"]  # and would earn the gems again
    if goes_back or is_marker(request.step, request.detailedStep):
        return
    if saved["step"] < AFTER_TUTORIAL <= request.step:
        game.give(Kind.Diamond, 0, TUTORIAL_GEMS)
    saved.update(step=request.step, detailedStep=request.detailedStep)
    # Heroes who arrive during a fight would be presented as the spoils of the next win.
    if (request.step, request.detailedStep) >= AFTER_WELCOME and not owned(game):
        welcome(game)


@rule
def CG_Eventguide(game, request):
    """The client reports each step. A lesson that was broken off comes again."""
    had = game.fields("GC_Load_Newguide")["eventIdList"]
    if request.detailedStep > steps_of(request.step) and request.step not in had:
        had.append(request.step)


@at_login
def GC_Load_Newguide(game):
    """What the player has done counts, even if the game ended before the guide could save it."""
    saved = game.player.shown("GC_Load_Newguide")
    won = game.player.shown("GC_Loading_Role").get("roleWarBean", {}).get("maxTongguanWave", 0)
    reached = [AFTER_FIRST_WIN] * (won >= FIRST_STAGE) + [(SKIPPED, SKIPPED)] * (won >= LAST_GUIDED_STAGE)
    reached += [AFTER_RECRUIT] * (won >= FIRST_STAGE and len(owned(game)) > len(FIRST_HEROES))
    step, detail = max([(saved["step"], saved["detailedStep"]), *reached])
    yield saved | {"step": step, "detailedStep": detail}
