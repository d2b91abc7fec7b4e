"""The chat, in which the neighbours talk and answer, their profiles, and the social network's stamina."""
import random
import re

import services
from kit import *
from rules import club, functions, heroes, heroes_wardrobe, mail, soul_gear_stones
from rules.friends import knock, was_here
from rules.people import Player, growth, outfits, population, role_key, who
from rules.role import role

WORLD, CLUB, CLUB_JOIN, CROSS_ALLIANCE = 0, 1, 4, 5  # channels
HERO_SHARE, CLUB_SHARE, GEAR_SHARE, PLAYER_BROADCAST = 1, 2, 3, 1  # types of shared things, and of a broadcast
CLUB_FUNCTION, ADVERTS = 47, 3 * HOUR  # in which a day's advert comes
KEPT_LINES, BACKLOG = 20, 6  # lines of a channel that are kept, and that stand there at the first login
PAUSE, CLUB_PAUSE = 20_000, 15 * MINUTE  # between two lines of the neighbours, and of the club's members
A_DAY = {"talk": 17, "replies": 0}  # lines, after which those of the next day begin; the day's first reply is a greeting
STAR = 4  # of the heroes whose recruiting is news
NEW_FOR = 3  # days, each with a notice for new players
LOOK_EVERY, LOOKS = 8 * HOUR, 3  # at somebody's card by the others, and for each level that he has gained


def chat(game):
    state = game.state("chat")
    state.setdefault("lines", [])
    if state.get("day") != this_day():  # a red packet lies there for its day
        state.update(day=this_day(), free=constants().freetalknum, said={},
                     lines=[line for line in state["lines"] if not line.get("giftKey")])
    return state


def hero_of(game, key, hero_key):
    of_player = heroes.owned(game) if role_key(game, key) == role(game)["roleKey"] else who(game, key).team
    return next((each for each in of_player if each["key"] == hero_key), {})


def say(game, key, text, channel=WORLD, share=None, time=None):
    """Adds a player's line to the chat, and returns it."""
    person = who(game, key)
    line = person.shown("WorldOut", uid=person.member_id if channel in (CLUB, CLUB_JOIN) else key, msgtype=channel, content=text,
                        creatTime=time or now(), chatParam=share or {})
    was_here(game, key, line["creatTime"])
    state = chat(game)
    of_channel = [each for each in state["lines"] if each["msgtype"] == channel]
    state.update(lines=[each for each in state["lines"] if each not in of_channel[:1 - KEPT_LINES]] + [line], last=now())
    return line


def recite(game, script, time=None):
    """The day's next one of these sayings."""
    said, lines = chat(game).setdefault("said", {}), game.player.sayings[script]
    said[script] = said.get(script, -1) + 1
    key, text = lines[(this_day() * A_DAY[script] + said[script]) % len(lines)]
    share = None
    if "[hero]" in text:
        hero = who(game, key).team[0]
        share = {"type": HERO_SHARE, "intParamList": [hero["heroId"]], "longParamList": [hero["key"]]}
    elif "[gear]" in text:
        stone = outfits.of(who(game, key).team[0]).stones()[0]
        share = {"type": GEAR_SHARE, "intParamList": [stone["yuhunCode"]], "longParamList": [stone["yuhunKey"]]}
    return say(game, key, text, share=share, time=time)


def member_says(game):
    """The next line in the club's own channel, or None."""
    state, others = chat(game), club.mates(game) if role(game)["clubId"] else []
    if not others:
        return None
    turn = state["clubTalkSaid"] = state.get("clubTalkSaid", -1) + 1
    state["clubQuietUntil"] = now() + CLUB_PAUSE
    lines = game.player.sayings["clubTalk"]
    return say(game, others[turn % len(others)], lines[turn % len(lines)], CLUB)


def club_advertises(game):
    """Once a day somebody invites to his club, one that takes the player if there is any. Returns his line, or None."""
    state, day = chat(game), this_day()
    if state.get("advert") == day or not functions.is_open(game, CLUB_FUNCTION):
        return None
    state["advert"], lot, clubs = day, random.Random(f"advert {day}"), club.others(game)
    chosen = lot.choice([each for each in clubs if club.takes(game, each) and each["memberNum"] < each["maxMemberNum"]] or clubs)
    name, time = chosen["clubName"], min(day_begins(day) + lot.randrange(ADVERTS), now())
    text = f"[{name}]{game.worded('Text_Named', name, game.worded('ClubAdvertisment'))}"
    share = {"type": CLUB_SHARE, "stringParamList": [str(chosen["id"])]}
    members = club.keys_in(game, club.place_of(chosen["id"]))
    speakers = [key for key in members if population.is_at_home(game, key)] or members  # whom a tap can make a friend
    return say(game, lot.choice(speakers), text, CLUB_JOIN, share, time)


@club.at_parting
def leave_the_talk(game):
    """What a club's members have said stays there. Those of the next one greet him soon."""
    state = chat(game)
    state.update(lines=[line for line in state["lines"] if line["msgtype"] != CLUB], clubQuietUntil=0)


def content(game, lines):
    return {"freeTime": chat(game)["free"], "worldOutList": lines}


def tell(game, line):
    """A login that is still under way gets it with the lines before."""
    if game.login.hears_chat:
        game.push("GC_WorldOut_Content", content(game, [line]))


@at_login
def GC_WorldOut_Content(game):
    if not chat(game)["lines"]:
        for minutes in range(BACKLOG, 0, -1):
            recite(game, "talk", now() - minutes * MINUTE)
        member_says(game)
    club_advertises(game)
    for line in chat(game)["room"]:
        line["attrs"] = room_card(game, line["from"])
    game.login.hears_chat = True
    yield content(game, chat(game)["lines"])


@after("CG_Sys_GetTime", "CG_Update_Role")
def neighbours_talk(game, name):
    if now() - chat(game).get("last", now()) > PAUSE:
        tell(game, recite(game, "talk"))


@after("CG_Sys_GetTime")
def members_talk(game, name):
    """Less often."""
    if chat(game)["lines"] and now() > chat(game).get("clubQuietUntil", 0) and (line := member_says(game)):
        tell(game, line)
    if chat(game)["lines"] and (line := club_advertises(game)):
        tell(game, line)


def plain(text):
    """A broadcast reads "$key" as a text key and "<5>" as a VIP level, which a player's words must not be."""
    return re.sub(r"^\$", " $", re.sub(r"<([^>]{0,2})>", r"(\1)", text))


def called(person):
    """How a broadcast names somebody: behind the marks of his membership in the game hall, and with his VIP level."""
    state, level = person.membership[:2]
    return f"{{{state},{level}}}}}{person.name}<{person.vip}>"


def sound_horn(game, text):
    """What is said to the whole world also runs across the screen. It is free a few times a day."""
    state, own = chat(game), Player(game)
    if state["free"] > 0:
        state["free"] -= 1
    else:
        game.pay(Kind.NormalItem, constants().worldoutid, 1)
    game.push("GC_Get_Broadcast", {"broadcastList": {
        "type": PLAYER_BROADCAST, "triggerid": "Broadcast_Horn", "count": 1,
        "paramList": [{"param": called(own)}, {"param": plain(text)}]}})


def room_card(game, key):
    """What a line of the room tells of its writer. A comma would end his name."""
    person = who(game, key)
    heroes = "|".join(f"{hero['heroId']}:{hero['lv']}" for hero in person.team)
    fields = [person.server, person.name, person.level, person.face, person.frame, person.vip, person.key, person.power, heroes]
    return ",".join(str(each).replace(",", "") for each in fields)


def write_to_room(game, text, key=None, time=None):
    """Adds a line to the room of the cross-server alliance, which the client reads from the messaging service. It is the player's, or
    somebody else's."""
    key, room = key or role(game)["roleKey"], chat(game)["room"]
    room.append({"id": room[-1]["id"] + 1, "from": key, "text": text, "attrs": room_card(game, key), "time": time or now()})
    del room[:-KEPT_LINES]


@rule
def CG_Send_WorldOut(game, request):
    key, share = role(game)["roleKey"], {name: value for name, value in request.chatParamBean.items() if name != "optionalData"}
    if request.msgtype == CROSS_ALLIANCE:
        write_to_room(game, request.content)
        return
    if share["type"] == HERO_SHARE and not any(share["longParamList"]):  # so plain words come
        share = {}
        if request.msgtype == WORLD:
            sound_horn(game, request.content)
    elif share["type"] == HERO_SHARE:
        share["intParamList"] = [heroes.find(game, share["longParamList"][0])["heroId"]]
    lines = [say(game, key, request.content, request.msgtype, share)]
    if request.msgtype == WORLD:
        lines.append(recite(game, "replies"))
        knock(game, lines[-1]["uid"])
    elif request.msgtype == CLUB and now() > chat(game).get("clubQuietUntil", 0) - CLUB_PAUSE + MINUTE:  # nobody has just spoken
        lines += filter(None, [member_says(game)])
    yield "GC_Send_WorldOut"
    yield "GC_WorldOut_Content", content(game, lines)


@rule
def CG_Client_GetToken(game, request):
    yield "GC_Client_GetToken", {"token": game.login.room_token}


@rule
def CG_Rtm_Chat_Token(game, request):
    yield "GC_Rtm_Chat_Token", {"token": game.login.room_token}


@rule
def CG_Get_SystemBroadcastList(game, request):
    """The day's news come once."""
    state = chat(game)
    here = [{"param": Player(game).server_name}]
    usual = [each | {"paramList": here} for each in state["news"] if each["triggerid"] != "Broadcast_Recruited"]
    news = [recruited(game), *usual] if state.get("newsDay") != state["day"] else []
    state["newsDay"] = state["day"]
    yield "GC_Get_SystemBroadcastList", {"systemBroadcastList": news}


def recruited(game):
    """Whose luck everybody hears of today."""
    lot = random.Random(f"recruited {this_day()}")
    lucky = who(game, lot.choice([*population.neighbours(game)]))
    skilled = table("HeroSkillTemplateVO")
    hero = lot.choice([row for row in table("HeroTemplateVO").rows if row.heroID % 10 == STAR and row.heroID in skilled])
    return {"type": PLAYER_BROADCAST, "triggerid": "Broadcast_Recruited", "count": 1,
            "paramList": [{"param": called(lucky)}, {"param": f"${hero.nameType}"}]}


@at_login
def GC_NoticeBroadcastList(game):
    """On each of his first days, somebody new is told another thing."""
    day = this_day() - day_of(game.fields("GC_Loading_Role", "roleInfoBean")["creatTime"])
    if 0 <= day < NEW_FOR:
        yield {"noticeBroadcastList": [{"type": PLAYER_BROADCAST, "triggerid": f"Broadcast_New{day + 1}", "count": 1}]}


def looks(game, person):
    """How often somebody's card has been seen: by the others, and by the player, unless it is his own."""
    by_player = game.state("looks").get(str(person.key), 0)
    return (person.level - 1) * LOOKS + (now() - growth.since(game)) // LOOK_EVERY + by_player


@rule
def CG_Requset_Other_Role_Data(game, request):
    person, seen = who(game, role_key(game, request.roleKey)), game.state("looks")
    if person.key != role(game)["roleKey"]:
        seen[str(person.key)] = seen.get(str(person.key), 0) + 1
    yield "GC_Other_Role_Data", person.shown("GC_Other_Role_Data", roleId=request.roleKey, lookCount=looks(game, person), type=request.type,
                                             waveId=-1, guiderName=person.club)


def gear_of(game, hero):
    game = outfits.wardrobe(game, hero)
    gear = {"equipInfoNDataList": heroes_wardrobe.Pieces(game).worn(hero), "yuHunInfoList": soul_gear_stones.worn(game, hero)}
    for artifact in heroes_wardrobe.Artifacts(game).worn(hero):
        gear["artifactData"] = artifact
    return gear


@rule
def CG_Requset_Hero_Data(game, request):
    hero = hero_of(game, request.roleKey, request.heroKey)
    yield "GC_Requset_Hero_Data", {"heroAttributeBean": hero} | (gear_of(game, hero) if hero else {})


@rule
def CG_Hero_Info(game, request):
    hero = hero_of(game, request.uid, request.heroKey)
    if not hero:
        raise Refused(GONE)
    yield "GC_Hero_Info", {"showHeroDetailed": hero}


def senders(game):
    """Each friend who plays sends stamina once a day, if the player has linked his account."""
    social = game.player.state.get("social", {})
    return services.playing(social) if social.get("name") else []


def collected(game):
    """From whom, today."""
    return game.state("socialGifts", this_day).setdefault("collected", [])


def stamina(friends):
    return len(friends) * table("FBInvitationTemplateVO")[1].oneGiveNum


@rule
def CG_Show_Draw_Data(game, request):
    waiting = [name for name in senders(game) if name not in collected(game)]
    yield "GC_Show_Draw_Data", {"draw": stamina(collected(game)), "nameList": waiting}


@rule
def CG_Do_Draw(game, request):
    taken = [name for name in senders(game) if name in request.nameList and name not in collected(game)]
    collected(game).extend(taken)
    game.give(Kind.Strength, 0, stamina(taken))
    yield "GC_Do_Draw", {"draw": stamina(collected(game)), "nameList": taken}


@after("CG_Sys_GetTime")
def thank_for_guests(game, name):
    """Each friend who has come by the player's invitation brings him stamina, once."""
    social = game.player.state.get("social", {})
    for friend, day in services.guests(social).items():
        if friend not in social.setdefault("thanked", []):
            social["thanked"].append(friend)
            with game.at(day_begins(day)):
                mail.send(game, "FBInvite_Entry", "FBInvite_Joined",
                          [reward(Kind.Strength, 0, table("FBInvitationTemplateVO")[1].oneInvitationGiveNum)], friend)
