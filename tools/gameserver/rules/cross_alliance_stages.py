"""What each stage of the alliance war begins with."""
from kit import *
from rules import activities, mail
from rules.cross_alliance import *
from rules.cross_alliance_forts import GARRISONS, gain, open_boxes
from rules.cross_alliance_rankings import club_ranking, honours
from rules.cross_alliance_tasks import note_forts
from rules.role import role


@season.begins
def preparing(game, stage):
    game.state("cross_alliance").clear()
    with game.at(stage.start):
        war(game)  # at once, for whoever has looked at the last one and holds its state
    for garrison in GARRISONS:
        move_in(game, garrison, [])


@season.begins
def counting(game, stage):
    """What lies in the player's forts counts and comes home. What the club's place and its lands bring comes by mail, too."""
    state, name, found = war(game), own_club(game)["clubName"], []
    defend(game, state, stage.start)
    for own in state["own"]:
        supplies, boxes = stored(game, state, own["land"], own["fort"], stage.start)
        gain(state, supplies)
        found += open_boxes(activities.Parcel(game), state, own["land"], own["fort"], boxes)
    spare = (state["strength"] - settings().strength) // settings().exchangeStrength  # marching orders that have fed nobody
    if spare > 0:
        found.append(reward(Kind.NormalItem, settings().specialProps, spare))
    mail.send_left(game, "function_alliance_war", found)
    game.state("cross_alliance_last")["rankings"] = honours(game)
    send_home(game, state)
    if not name or not state["supplies"]:
        return
    place = next(entry["rank"] for entry in club_ranking(game) if entry["clubName"] == name)
    mail.send_prize(game, "Alliance_MailPlace", "Alliance_MailPlaceText", table("crossAllianceRewardTemplateVO").rows, place,
                    "rankingLower", "rankingTop")
    for land in lands():
        if manor(game, land)["isMyClub"]:
            mail.send(game, "Alliance_MailLand", "Alliance_MailLandHeld",
                      [reward(*each) for each in table("crossAllianceOccupiedTemplateVO")[land.id].rewards], mail.Key(land.cityName))


def send_home(game, state):
    """The teams leave their forts, which the player keeps in the rankings, and for the tasks of this day."""
    if day_of(game.moment) == this_day():
        note_forts(game)
    for own in state["own"]:
        state["holders"][f"{own['land']}/{own['fort']}"] = role(game)["roleKey"]
        move_in(game, own["garrison"], [])
    state["own"] = []
