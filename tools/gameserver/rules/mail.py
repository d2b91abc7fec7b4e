"""The mailbox."""
import re

from kit import *

UNREAD, READ, COLLECTED = 1, 2, 3  # the status of a mail
MAIL_DOT = 5
FROM_MAIL = 2  # the type of a reward push
MOST_OWED = 30  # letters of a kind that wait for whoever was away for long


def mails(game):
    return game.fields("GC_Get_Email_List")["getEmailList"]


def mail_with(game, key):
    for mail in mails(game):
        if mail["key"] == key:
            return mail
    raise Refused()


class Key(str):
    """A text key among the values of a letter, such as the name of a thing."""


def written(value):
    """A client takes what begins with "$" for a text key, which a player's words must not be."""
    return f"${value}" if isinstance(value, Key) else re.sub(r"^\$", " $", str(value))


def send(game, title, content, rewards, *values):
    """A new mail with RewardData to collect. Title and content are text keys, of which the content takes the values."""
    mail = {"key": game.new_key(), "title": title, "content": content, "contentParamList": [written(each) for each in values],
            "createtime": game.moment or now(), "status": UNREAD, "rewardDataList": rewards}
    mails(game).insert(0, mail)
    game.push("GC_UpDate_Email_List", {"updateEmailList": [mail | {"statusType": ADDED}]})


def send_prize(game, title, content, rows, place, first="topLimit", last="lowerLimit", of_day=None, names=()):
    """What a place in a ranking brings, by rows with the first and the last place of each; 0 as the last one: all that
    follow. The content takes the place. Where there are several rankings a day, `of_day` is their name and this one's day,
    which pays only its best place. The other letters just tell the place. The content can take `names` beside it."""
    won = next((row.rewards for row in rows if row[first] <= place <= (row[last] or place)), None)
    if not won:
        return
    if of_day:
        won = more_than_before(game, *of_day, place, won)
    send(game, title, content if won else "Mail_PlacePaid", [reward(*each) for each in won], place, *names)


def more_than_before(game, name, day, place, won):
    """What these prizes have beyond those that the day has brought already, if the place is a better one."""
    kept = game.state("day_prizes").setdefault(name, {})
    if kept.get("day", 0) < day:
        kept.clear()
        kept.update(day=day, place=place + 1, paid={})
    if place >= kept["place"]:
        return []
    kept["place"], paid, more = place, kept["paid"], []
    for kind, id, count in won:
        before = paid.get(f"{kind} {id}", 0)
        if count > before:
            more.append((kind, id, count - before))
            paid[f"{kind} {id}"] = count
    return more


def send_left(game, title, rewards, text="SideModes_MailLeft", *values):
    """What was earned and not collected while there was time. The text may tell another reason, and takes the values."""
    left = [reward(*each) if isinstance(each, tuple) else each for each in rewards]
    if left := [each for each in left if each["rewardKind"]]:
        send(game, title, text, summed(left), *values)


def send_ended(game, title, name, end):
    """Something that was lent until then is gone. Title and name are text keys."""
    with game.at(end):
        send(game, title, "Mail_LentEnded", [], Key(name))


def owed(game, since, until, begins=day_begins):
    """Goes through the days, or weeks with `week_begins`, from this number on that have ended without being paid, also if the
    player was away. What is sent meanwhile is dated by the end of each."""
    for late in range(min(until - since, MOST_OWED)):
        with game.at(begins(since + late + 1)):
            yield late


def collect(game, mail):
    """Gives the player what the mail holds, and returns it."""
    if mail["status"] == COLLECTED:
        return []
    mail["status"] = COLLECTED
    return [game.give(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in mail["rewardDataList"]]


@dot(MAIL_DOT)
def mail_waits(game):
    """Gifts, and letters that have come since the player looked into the mailbox."""
    seen = game.state("mailbox").get("seen", 0)
    return any(mail["status"] != COLLECTED and mail["rewardDataList"] or mail["status"] == UNREAD and mail["key"] > seen
               for mail in mails(game))


@after("CG_Read_Email", "CG_Receive_Annex", "CG_Receive_All_Annex")
def note_look(game, name):
    """Letters without a gift that he leaves unread call him no more."""
    game.state("mailbox")["seen"] = max((mail["key"] for mail in mails(game)), default=0)


@rule
def CG_Read_Email(game, request):
    mail = mail_with(game, request.key)
    mail["status"] = max(mail["status"], READ)
    yield "GC_Read_Email", {"key": request.key}


@rule
def CG_Receive_Annex(game, request):
    yield "GC_Receive_Annex", {"key": request.key, "rewardDataList": collect(game, mail_with(game, request.key))}


@rule
def CG_Receive_All_Annex(game, request):
    """Each thing is given once, as a reply has room for 255 answers, and each gift brings one."""
    waiting = [mail for mail in mails(game) if mail["rewardDataList"] and mail["status"] != COLLECTED]
    for mail in waiting:
        mail["status"] = COLLECTED
    yield "GC_Receive_All_Annex"
    yield "GC_Sys_Reward", {"type": FROM_MAIL, "rewardList": game.give_all(
        summed(each for mail in waiting for each in mail["rewardDataList"]))}


@rule
def CG_Delete_Email(game, request):
    """Those that are read and hold nothing more."""
    done = [mail for mail in mails(game)
            if mail["status"] == COLLECTED or mail["status"] == READ and not mail["rewardDataList"]]
    mails(game)[:] = [mail for mail in mails(game) if mail not in done]
    yield "GC_Delete_Email"
    yield "GC_UpDate_Email_List", {"updateEmailList": [mail | {"statusType": REMOVED} for mail in done]}
