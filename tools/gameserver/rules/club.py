"""The player's club and those beside it: who belongs there, what they give and gain, and its log."""
import itertools
import random

from clock import by_the_computer, until_day
from kit import *
from rules import mail
from rules.friends import away, unseen, was_here
from rules.people import growth, population, role_key, who
from rules.people.clubs import CLUB_NAMES, bound, club_now, first_club, left_clubs, name_of, place_of, places, short_name
from rules.role import role

ANYONE, ON_APPLICATION, NOBODY = 1, 2, 3  # a limitCond
LEADER, VICE_LEADER, ELDER, GUARDIAN, VETERAN, MEMBER = range(1, 7)  # a title; the higher ones are smaller
CLOSED, NOT_A_MEMBER, CLUB_IS_FULL = -1217, -1279, -9021  # rows of the error table
ID_STEP, SERVERS = 10_000, 3  # an id ends in its server
FIRST_FOUNDED = 900  # the number of the player's first club
RESTLESS = 5  # each such club misses its leader
VISITS, WAITING = 10 * MINUTE, 3  # how often somebody asks to be taken in, and how many may wait
REVIEW = MINUTE  # until a club answers an application
LONGEST_ABSENCE = 14 * DAY  # then a club lets a member go
LEAST_GIFT = 20  # on the first day, of those who have joined since the player came
BOSSES = 3  # that a club has beaten for each of its levels when the player meets it
# The experience of another club in a day, how long it fights each boss; some are keener.
GROWS, BOSS_EVERY, ZEAL = 250, 10 * DAY, (0.7, 1.3)
KEPT = "lv", "clubExp", "clubName", "clubFlag", "clubAbbreviation", "clubIcon"  # by a club that the player leaves
# Rows of ClubLogTemplateVO.
CAME, EXPELLED, PROMOTED, DEMOTED, NEW_LEADER, RENAMED, LEVEL_UP, CONTRIBUTED, PACKET, GIVEN, TAKEN = range(1, 12)
BINDING = []  # functions that may forbid to leave
PARTING = []  # functions that send after the player what is still his there


def binds_members(function):
    """function(game) says whether nobody may leave a club now."""
    BINDING.append(function)
    return function


def at_parting(function):
    """function(game) runs before the player leaves a club."""
    PARTING.append(function)
    return function


def send_after(game, title, rewards):
    """What the player had earned in a club that he leaves, and not collected."""
    mail.send_left(game, title, rewards, "Club_MailLeft", own(game)["clubName"])


def level_row(level):
    return table("ClubTemplateVO")[level]


# The clubs of the neighbourhood.

def everybody(game):
    """Who may belong to one, but for the player."""
    return [*population.neighbours(game), *population.strangers()]


def keys_in(game, number):
    """Who belongs to a club, its leader first."""
    if known := left_clubs(game).get(number):
        return [each["uid"] for each in sorted(known["members"], key=lambda each: each["title"])]
    near = number, (number - 1) % len(CLUB_NAMES)
    return [key for key in everybody(game) if first_club(key) in near and club_now(game, key) == number]


def id_of(game, number):
    known = left_clubs(game).get(number)
    return known["id"] if known else (number + 1) * ID_STEP + number % SERVERS + 1


def led_by(leader):
    """What rankings tell of a club's leader."""
    return {"leadName": leader.name, "leadVip": leader.vip, **leader.membership._asdict()}


def from_afar(game, keys):
    """How many of them are of another server than the player."""
    return sum(not population.is_at_home(game, key) for key in keys)


def listed(game, number):
    """A club as a ClubInfoBean, with more for those who look closer."""
    keys, id, name, known = keys_in(game, number), id_of(game, number), name_of(game, number), left_clubs(game).get(number, {})
    (level, gathered), leader = reached(game, id), who(game, keys[0])
    misses_leader = number % RESTLESS == RESTLESS - 1 and not game.state("clubs").get("grown", {}).get(str(id), {}).get("led")
    return {"clubExp": gathered, "id": id, "rank": number + 1, "clubName": name, "clubFlag": short_name(game, name, "clubFlag"),
            "clubAbbreviation": short_name(game, name), "clubIcon": known.get("clubIcon", 0), "notice": known.get("notice", ""),
            "lv": level, "memberNum": len(keys),
            "maxMemberNum": level_row(level).clubNum, "isApply": int(number in game.state("clubs").get("applied", {}).values()),
            "crossMemberNum": from_afar(game, keys), "crossMemberMaxNum": level_row(level).crossClubNum,
            "fightPower": 90_000 * level + 1700 * (number % len(CLUB_NAMES)),
            "clubLimitJoinBean": known.get("clubLimitJoinBean") or {
                "limitCond": (ANYONE, ON_APPLICATION, ON_APPLICATION, NOBODY)[number % 4], "limitLv": 16 + number % 4 * 4},
            **led_by(leader), "leadLastLoginTime": now() - (9 * DAY if misses_leader else HOUR)}


def met(id):
    """The level at which the player has met a club, and how many bosses it had beaten."""
    number = id // ID_STEP
    return (1, 0) if number > FIRST_FOUNDED else ((level := (number + 1) % 5 + 1), (level - 1) * BOSSES + number % BOSSES)


def alone(game, id):
    """For how long a club has gone on without the player, longer if it is keen."""
    passed = now() - game.state("clubs").get("grown", {}).get(str(id), {}).get("since", growth.since(game))
    return int(passed * random.Random(id).uniform(*ZEAL))


def reached(game, id):
    """The level of another club, and its experience there."""
    level, bosses = met(id)
    known = game.state("clubs").get("grown", {}).get(str(id)) or {"lv": level, "clubExp": level_row(level).clubExp * (bosses % 6 + 1) // 7}
    return risen(known["lv"], known["clubExp"] + alone(game, id) * GROWS // DAY)


def risen(level, experience):
    """A level ends with the experience that its row names; the last one doesn't."""
    while experience >= level_row(level).clubExp and level + 1 in table("ClubTemplateVO"):
        experience -= level_row(level).clubExp
        level += 1
    return level, min(experience, level_row(level).clubExp)


def others(game):
    """All but the player's own."""
    return [listed(game, number) for number in places(game) if number != place_of(role(game)["clubId"])]


def takes(game, club):
    """Whether it is open to the player."""
    rule = club["clubLimitJoinBean"]
    return rule["limitCond"] != NOBODY and role(game)["lv"] >= rule["limitLv"]


def as_record(game, record, club):
    return {field.name: club[field.name] for field in game.lists.layout(record) if field.name in club}


def shown_clubs(game, clubs):
    return [as_record(game, "ClubInfoBean", club) for club in clubs]


def other(game, id):
    club = next((club for club in others(game) if club["id"] == id), None)
    if not club:
        raise Refused(CLOSED)
    return club


# The player's own club.

def own(game, record="clubInfo"):
    """What the club's members know of it, and with "myInfo" of themselves."""
    if not role(game)["clubId"]:
        raise Refused(NOT_A_MEMBER)
    return game.fields("GC_Load_Club_Info", record)


def life(game):
    """The state of the club; a sample player's begins with who belongs there."""
    state = game.state("club")
    if "members" not in state:
        number = next((number for number, name in enumerate(CLUB_NAMES) if name == own(game)["clubName"]), 0)
        settle(game, keys_in(game, number), own(game, "myInfo")["title"])
    return state


def settle(game, keys, title):
    """Gives the club these members, the player among them, with their posts. The first of the others leads, if the player
    doesn't. Those who come each day stand first, since what the others do is done by the first ones."""
    present = [key for key in keys if away(game, key) < DAY]
    posts = (each for each in (LEADER, VICE_LEADER) if each != title)
    state, chance = game.state("club"), random.Random(len(keys))
    state.setdefault("applicants", [])
    state.setdefault("log", [])
    state["members"] = [{"uid": key, "title": next(posts, MEMBER), "total": chance.randrange(100, 9000) // 10 * 10,
                         "day": chance.choice((60, 80))} for key in [*present, *(key for key in keys if key not in present)]]
    totals = sorted((each["total"] for each in state["members"]), reverse=True)
    for each, total in zip(sorted(state["members"], key=lambda each: each["title"]), totals):
        each["total"] = total  # those who lead have given most
    state["members"].append({"uid": role(game)["roleKey"], "title": title, "total": own(game, "myInfo")["totalContribute"], "days": {}})
    rise(game)
    state["log"] = state["log"] or [{"logTime": now() - weeks * 7 * DAY - chance.randrange(4 * DAY), "modelId": CAME,
                                     "parameterList": [who(game, key).name]} for weeks, key in enumerate(present[-4:], 1)]


def missed(game):
    """The key of a leader who was away for long when the player came and hasn't been back, also if that has cost him his post, or
    None."""
    state = life(game)
    if "deposed" in state:
        return state["deposed"]["uid"]
    if own(game)["leadLastLoginTime"] >= state.get("joined", 0) - DAY:
        return None
    return next((each["uid"] for each in state["members"] if each["title"] == LEADER), None)


def is_led(game):
    return missed(game) not in [each["uid"] for each in life(game)["members"] if each["title"] == LEADER]


def mates(game):
    """The keys of the other members, but for a leader whom the club misses."""
    absent = role(game)["roleKey"], missed(game)
    return [each["uid"] for each in life(game)["members"] if each["uid"] not in absent]


def regulars(game):
    """Those of them who come each day, or all if nobody does."""
    here = mates(game)
    return [key for key in here if away(game, key) < DAY] or here


def leader(game):
    """The key of the mate who leads the club, or None."""
    here = mates(game)
    return next((each["uid"] for each in life(game)["members"] if each["title"] == LEADER and each["uid"] in here), None)


def seen_ago(game, each):
    """How long ago a member was here. Whoever has given today was here today."""
    if each["uid"] == role(game)["roleKey"]:
        return 0
    if each["uid"] == missed(game):
        return now() - life(game).get("deposed", {}).get("seen", own(game)["leadLastLoginTime"])
    age = unseen(game, each["uid"])
    return min(age, max(0, -until_day(this_day()))) if given_on(game, each, this_day()) else age


def member(game, key):
    found = next((each for each in life(game)["members"] if each["uid"] == role_key(game, key)), None)
    if not found:
        raise Refused()
    return found


def contribute(game, count):
    """What the player gives counts for its day, and for good."""
    mine, today = member(game, role(game)["roleKey"]), this_day()
    mine["days"] = {str(day): given_on(game, mine, day) for day in (today - 1, today)}
    mine["days"][str(today)] += count
    mine["total"] += count
    own(game, "myInfo")["totalContribute"] += count
    rise(game)


def rise(game):
    """Whoever has given enough for a higher post has it at once, while there is one left. The others leave one to the player."""
    me, mine, members, level = role(game)["roleKey"], own(game, "myInfo"), life(game)["members"], level_row(own(game)["lv"])
    given = {each["uid"]: given_by(game, each) for each in members} | {me: mine["totalContribute"]}
    places = {ELDER: level.job3Num, GUARDIAN: level.job4Num}
    for each in sorted(members, key=lambda each: (each["uid"] != me, -given[each["uid"]])):
        for title in range(ELDER, min(each["title"], MEMBER)):
            taken = sum(other["title"] == title for other in members) + (each["uid"] != me and mine["title"] > title)
            if given[each["uid"]] >= table("JobTemplateVO")[title].FeatsExp and taken < places.get(title, len(members) + 1):
                each["title"] = title
                if each["uid"] == me:
                    set_title(game, me, title)
                break


def given_on(game, player, day):
    """The others give every second day, always the same, unless they stay away. Whoever has just come begins the next day, with little."""
    if "days" in player:
        return player["days"].get(str(day), 0)
    if (player["uid"] // ID_STEP // 2 + day) % 2 or away(game, player["uid"]) >= DAY or player["uid"] == missed(game):
        return 0
    return player["day"] or LEAST_GIFT * min(max(day - player.get("came", 0), 0), 3)


def given_by(game, player):
    """All that a member has ever given. The others go on giving day after day."""
    next_day = this_day() + 1
    if "days" not in player:
        player["total"] += sum(given_on(game, player, day) for day in range(player.get("counted", next_day), next_day))
        player["counted"] = next_day
    return player["total"]


def require(game, right):
    """A column of the posts' table."""
    if table("JobTemplateVO")[own(game, "myInfo")["title"]][right] != 1:
        raise Refused()


def is_young(game):
    """Whether the player has founded the club and never left it, so that nobody has done anything for it without him."""
    id = role(game)["clubId"]
    return id // ID_STEP > FIRST_FOUNDED and str(id) not in game.state("clubs").get("grown", {})


def own_leader(game):
    leader = next((each["uid"] for each in life(game)["members"] if each["title"] == LEADER), role(game)["roleKey"])
    return led_by(who(game, leader))


def counted(game):
    """The club's record, with what follows from its members."""
    club, members = own(game), life(game)["members"]
    club["memberNum"], club["maxMemberNum"] = len(members), level_row(club["lv"]).clubNum
    club["crossMemberNum"] = from_afar(game, [each["uid"] for each in members])
    club["crossMemberMaxNum"] = level_row(club["lv"]).crossClubNum
    leads = next((each for each in members if each["title"] == LEADER), None)
    club["leadName"] = who(game, leads["uid"]).name if leads else ""
    if leads and is_led(game):
        club["leadLastLoginTime"] = now() - seen_ago(game, leads)
    club["clubContribute"] = sum(given_by(game, each) for each in members)
    club["rank"] = next(entry["rank"] for entry in ranking(game) if entry["id"] == club["id"])
    return club


def changed(game):
    """Tells the player what has become of the club."""
    game.push("GC_Update_Club_Info", {"clubInfo": counted(game)})


def log(game, model, *values):
    """Notes something in the club's log. The values are those of the model's row."""
    entry = log_entry(game.moment or now(), model, *values)
    add_to_log(game, [entry])
    game.push("GC_Update_Club_Log_Info", {"logInfo": entry})


def log_entry(moment, model, *values):
    return {"logTime": moment, "modelId": model, "parameterList": [str(each) for each in values]}


def add_to_log(game, entries):
    """Those of the others come late, and several at once."""
    state = life(game)
    state["log"] = sorted(state["log"] + entries, key=lambda each: each["logTime"])[-table("ClubGeneralTemplateVO").rows[0].logNumMax:]


def set_title(game, key, title):
    chosen = member(game, key)
    chosen["title"] = title
    if chosen["uid"] == role(game)["roleKey"]:
        own(game, "myInfo").update(title=title, rewardTitle=title)
        game.push("GC_Update_My_Club_Info", {"myInfo": own(game, "myInfo")})


def take_in(game, key):
    if len(life(game)["members"]) >= level_row(own(game)["lv"]).clubNum:
        raise Refused(CLUB_IS_FULL)
    life(game)["members"].append({"uid": key, "title": MEMBER, "total": 0, "day": 0, "came": this_day()})
    log(game, CAME, who(game, key).name)
    changed(game)


def look_for_visitors(game):
    """Now and then somebody asks to be taken in, or walks in where the door is open. By then the officers have taken in who has asked
    before, unless the player is one of them."""
    state, rule = life(game), own(game)["clubLimitJoinBean"]
    arrived = (now() - state.setdefault("since", now() - VISITS)) // VISITS
    state["since"] += arrived * VISITS
    if arrived and not table("JobTemplateVO")[own(game, "myInfo")["title"]].agree:
        for key in state["applicants"][:max(level_row(own(game)["lv"]).clubNum - len(state["members"]), 0)]:
            state["applicants"].remove(key)
            take_in(game, key)
    known = {*(each["uid"] for club in (state, *left_clubs(game).values()) for each in club["members"]), *state["applicants"],
             *state.get("refused", []), *bound(game)}
    strangers = (key for key in reversed(population.strangers())  # the first ones lead clubs
                 if key not in known and who(game, key).level >= rule["limitLv"])
    for key in itertools.islice(strangers, max(min(arrived, WAITING - len(state["applicants"])), 0)):
        was_here(game, key, now())
        if rule["limitCond"] == ANYONE and len(state["members"]) < level_row(own(game)["lv"]).clubNum:
            take_in(game, key)
        elif rule["limitCond"] == ON_APPLICATION:
            state["applicants"].append(key)


def enter(game, club, keys, title, notice=""):
    """The player belongs to this club from now on. One that has let him go for his absence knows what he was there."""
    clubs = game.state("clubs")
    clubs.pop("applied", None)
    known = clubs.get("absent", {}).pop(str(club["id"]), {"title": title, "total": 0})
    title = min(title, known["title"])
    game.state("club").clear()
    game.state("club")["log"] = left_clubs(game).get(place_of(club["id"]), {}).get("log", [])
    role(game).update(clubId=club["id"], clubLv=club["lv"])
    info = game.fields("GC_Load_Club_Info")
    info.update(isAffiche=int(bool(notice)), noticeInfo={"affiche": notice, "notice": ""},
                clubInfo=as_record(game, "MyClubInfoBean", club),
                myInfo={"title": title, "rewardTitle": title, "totalContribute": known["total"],
                        "curContribute": info["myInfo"]["curContribute"]})
    game.complete(game.lists.answers["GC_Load_Club_Info"], info)
    settle(game, keys, title)
    if people := game.state("clubs").get("members", {}).pop(str(club["id"]), None):
        game.state("club")["members"][:-1] = people
    game.state("club")["joined"] = now()
    if keys:
        game.state("club")["since"] = now()  # a new club has its first visitor at once
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    game.push("GC_Load_Club_Info", info)
    log(game, CAME, role(game)["name"])
    game.push("GC_Load_Club_Log_Info", {"logInfoList": life(game)["log"]})
    changed(game)


def leave(game):
    """Badges stay the player's, and the club keeps what and whom it has gained with him."""
    for settle_up in PARTING:
        settle_up(game)
    club = own(game)
    game.state("clubs").setdefault("grown", {})[str(club["id"])] = {name: club[name] for name in KEPT} | {
        "since": now(), "led": is_led(game), "notice": own(game, "noticeInfo")["affiche"], "clubLimitJoinBean": open_to_him(game),
        "log": [each for each in life(game)["log"] if each["modelId"] not in (CONTRIBUTED, PACKET)]}  # of these, its last days tell
    if own(game, "myInfo")["title"] != LEADER:  # who leaves as its leader dissolves it
        game.state("clubs").setdefault("members", {})[str(club["id"])] = [
            each for each in life(game)["members"] if each["uid"] != role(game)["roleKey"]]
    own(game).clear()
    for topic in "club", "club_donations":
        game.state(topic).clear()
    role(game).update(clubId=0, clubLv=0)
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})


def open_to_him(game):
    """The rule of the player's club once he has left it: whatever he has made of it, he may ask to come back."""
    rule = own(game)["clubLimitJoinBean"]
    return rule | {"limitCond": min(rule["limitCond"], ON_APPLICATION), "limitLv": min(rule["limitLv"], role(game)["lv"])}


def greeting(club):
    return club.get("notice") or f"{club['clubName']} keeps its lanterns lit. Contribute every day, and ask if you are stuck!"


def give_back_place(game):
    """A clock that was ahead for a while has made it look as if the player had been away."""
    let_go, moment = game.state("clubs").get("let_go"), by_the_computer()
    if let_go and not role(game)["clubId"] and moment < let_go["moment"] and moment - let_go["seen"] <= LONGEST_ABSENCE:
        del game.state("clubs")["let_go"]
        enter(game, let_go["club"], [], MEMBER, let_go["notice"])
        mail.send(game, "Club_MailPlaceBack", "Club_MailPlaceBackText", [], let_go["club"]["clubName"])


def let_go_at(game):
    """When the player's club lets him go if he stays away, of which he hears once he is back. Leaders stay."""
    is_leader = own(game, "myInfo")["title"] == LEADER
    return LONGEST_ABSENCE + (now() if is_leader else game.state("clubs").get("seen", now()))


def hear_from_clubs(game):
    """A club answers an application after a while, and lets go whoever was away for too long."""
    give_back_place(game)
    applied, seen = game.state("clubs").get("applied", {}), game.state("clubs").get("seen", now())
    if not role(game)["clubId"]:
        for since, number in applied.items():
            if now() - int(since) >= REVIEW:
                club = listed(game, number)
                with game.at(int(since) + REVIEW):
                    enter(game, club, keys_in(game, number), MEMBER, greeting(club))
                    mail.send(game, "Club_MailWelcome", "Club_MailWelcomeText", [], club["clubName"])
                break
    elif let_go_at(game) < now():
        mine, moment = own(game, "myInfo"), by_the_computer()
        game.state("clubs").setdefault("absent", {})[str(own(game)["id"])] = {"title": mine["title"], "total": mine["totalContribute"]}
        game.state("clubs")["let_go"] = {"club": dict(own(game)), "notice": game.fields("GC_Load_Club_Info", "noticeInfo")["affiche"],
                                         "seen": moment - (now() - seen), "moment": moment}
        with game.at(let_go_at(game)):
            name = own(game)["clubName"]
            leave(game)
            mail.send(game, "Club_MailExpelled", "Club_MailExpelledText", [], name)  # above what the club still owed him
    game.state("clubs")["seen"] = now()


@after("CG_Sys_GetTime")
def clubs_write(game, name):
    hear_from_clubs(game)


@after("CG_Rename")
def the_club_knows_the_name(game, name):
    if role(game)["clubId"]:
        changed(game)


@at_login
def GC_Load_Club_Info(game):
    if role(game)["clubId"]:
        counted(game)
        yield game.fields("GC_Load_Club_Info") | {"noticeInfo": notices(game)}


def notices(game):
    """As the player reads them."""
    return {name: game.translated(text) for name, text in own(game, "noticeInfo").items()}


@after("CG_Client_SwitchLanguage")
def show_notices_anew(game, name):
    if role(game)["clubId"]:
        game.push("GC_Update_Club_Notice_Info", {"noticeInfo": notices(game)})


# What members gain for their club and for themselves.

@holding(Kind.ClubExp)
def club_experience(game, kind, id, change):
    club = own(game)
    before = club["lv"]
    club["lv"], club["clubExp"] = risen(before, club["clubExp"] + change)
    for level in range(before + 1, club["lv"] + 1):
        log(game, LEVEL_UP, level)
    if club["lv"] > before:
        role(game)["clubLv"] = club["lv"]
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    changed(game)


@holding(Kind.ClubContribute, Kind.OwnFeats)
def badges(game, kind, id, change):
    """Both are the same purse; they outlast a membership."""
    mine = game.fields("GC_Load_Club_Info", "myInfo")
    if mine["curContribute"] + change < 0:
        raise Refused(NOT_ENOUGH)
    mine["curContribute"] += change
    role(game)["myInfo"] = dict(mine)
    game.push("GC_Update_My_Club_Info" if role(game)["clubId"] else "GC_Update_Role",
              {"myInfo": mine} if role(game)["clubId"] else {"roleInfoBean": role(game)})


def bosses_beaten(game, club):
    """The player sees those of his own club fall. Others beat one now and then, as long as their level lets them."""
    state, id = game.state("club_boss"), club["id"]
    if state.get("club") == id:
        return state["floor"]
    before = state.get("floors", {}).get(str(id), met(id)[1])
    since_last = random.Random(str(id)).randrange(BOSS_EVERY)
    return max(min(before + (alone(game, id) + since_last) // BOSS_EVERY, level_row(club["lv"]).bossMaxFloor), before)


def ranking(game):
    clubs = [{"id": club["id"], "clubName": club["clubName"], "lv": club["lv"], "memberNum": club["memberNum"],
              "bossFloor": bosses_beaten(game, club)} for club in others(game)]
    if role(game)["clubId"]:
        clubs.append({name: own(game)[name] for name in ("id", "clubName", "lv", "memberNum")} | {
            "bossFloor": bosses_beaten(game, own(game))})
    clubs.sort(key=lambda club: (-club["lv"], -club["bossFloor"]))
    return [club | {"rank": rank} for rank, club in enumerate(clubs, 1)]
