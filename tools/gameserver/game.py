"""The game server behind the web server: logins, requests and their answers."""
import json
import random
import secrets
import struct
import sys
import traceback

import kit
import packets
from clock import now
from fields import TooLarge
from game_tables import NoRow, Record
from kept import FolderLock, NotKept
from login_centre import LoginCentre

ROUND = 10000  # requests, after which their serial numbers begin again
SIGNED_IN_ELSEWHERE = -1087
# What the client sends by itself. It is answered as usual whatever the manner, and not told to those who watch requests.
UPKEEP = {"CG_Key", "CG_Loading_Role", "CG_Sys_GetTime", "CG_Second_Refresh", "CG_Update_Refresh"}
# Each player must come through these, so no topic's mistake may stop them.
ENTRANCES = {"CG_Loading_Role", "CG_Sys_GetTime"}
# How all other requests are answered: as usual, with empty lists, with a refusal, or not at all. With "tagged", all
# players and clubs have a name that looks like markup, and the player from the next login on.
MANNERS = ("usual", "empty", "refuse", "silent", "tagged")


class Login:
    """A player who is signed in on one device."""
    keyed = None  # the parameters of its packets, once it has asked for them
    before = None  # the player's login that this one has ended
    hears_chat = False  # once it has been sent the lines so far

    def __init__(self, centre, uid, player, language=None):
        self.centre, self.uid, self.language = centre, uid, language
        self.id, self.player = random.randrange(1, 1 << 31), player
        self.requests = 0
        self.pushed = []  # (id, payload) that wait for a reply to come with
        self.line_up = self.tasks = None  # as they were last sent
        self.company = None  # the role's level and the heroes' forms, after the last request
        self.room_token = secrets.token_hex(16)  # for the messaging service
        self.dots = {}  # as they were last sent
        self.dots_by = {}  # what each kind of them goes by
        self.dots_at = 0  # when all of them were looked at
        self.known = None  # the player's answers and topics at that time
        self.answers = {}  # serial: (number of the request, when it was answered, block), so that none is applied twice
        self.left_out = set()  # the steps without which the last entrance was passed
        self.reported = set()  # those of which the log has told

    def as_now(self):
        """What it has noted, to go back to."""
        return {name: value.copy() if isinstance(value, (dict, set)) else value for name, value in vars(self).items()}

    def go_back(self, to):
        vars(self).clear()
        vars(self).update(to)


class Stumbled(Exception):
    """Steps of an entrance have failed."""


def without_lists(values):
    """The same fields with all lists empty, also those in records."""
    return {name: [] if isinstance(value, list) else without_lists(value) if isinstance(value, dict) else value
            for name, value in values.items()}


class Game:
    def __init__(self, codec, accounts, packing):
        kit.load_rules(codec.lists)
        if lost := {"CG_Key", *ENTRANCES} - kit.RULES.keys():
            raise ValueError(f"rules/ lacks {', '.join(sorted(lost))}, without which nobody gets in")
        self.codec, self.accounts, self.packing = codec, accounts, packing
        self.centre = LoginCentre(accounts, accounts.folder)
        self.lock = FolderLock(accounts.folder)
        self.logins = {}  # by uid
        self.manner = "usual"
        self.heard = None  # a list, if somebody wants to know the requests
        self.dealt = None  # the same for what players have paid and been given
        self.is_strict = False  # a mistake in a rule stops everything, as tests want it

    def log_in(self, uid, server, language=None):
        """One login a player: the one before ends, and hears why when it asks for something."""
        with self.lock:
            login = Login(self.centre, uid, self.centre.player(uid, server), language)
            login.before = self.logins.pop(uid, None)
            if login.before:
                login.before.before = None  # only the last one still hears why
            self.logins[uid] = login
            return login.id

    def forget(self):
        with self.lock:
            self.logins.clear()

    def reply(self, uid, packet):
        """The reply to a posted packet; None when it cannot be read or belongs to no login, empty for silence."""
        with self.lock:
            login = self.logins.get(uid)
            for each in filter(None, (login, login and login.before)):
                if opened := self.open(each, packet):
                    break
            else:
                print(f"refused: a packet of {len(packet)} bytes that belongs to no login of {uid}", flush=True)
                return None
            request, keyed = opened  # parameters that this request asks for begin with the next packet
            if each is login:
                block = self.block(login, request)
            else:
                print(f"{self.name(request)} of a login that another one has ended", flush=True)
                block = [self.message("GC_User_Unusual", {"feedback": SIGNED_IN_ELSEWHERE})]
            if block is None:
                return b""
            confirmed = self.message("GC_Aync_Request", {"requestIdList": request.open})
            data = packets.answer_block(request.serial, [*block, confirmed])
            return self.packing.pack(data, keyed, random.randrange(256))

    def open(self, login, packet):
        """(the request, the parameters that its packet was made with); None if it is not this login's."""
        try:
            data, with_key = self.packing.unpack(packet, login.keyed)
            request = packets.read_request(data)
        except (struct.error, IndexError, ValueError):
            return None
        return (request, login.keyed if with_key else None) if request.login == login.id else None

    def block(self, login, request):
        """The answers to a request; the same ones when it comes again, but for what is left of a time."""
        number, at, block = login.answers.get(request.serial, (-ROUND, 0, None))
        is_new = block is None or login.requests - number > ROUND // 2  # the serial of one that was long ago
        if is_new:
            block = self.answer(login, request)
            login.answers[request.serial] = (login.requests, now(), block)
            login.requests += 1
        else:
            print(f"{self.name(request)} again: the same answers", flush=True)
            block = block and [(id, self.codec.later(self.codec.lists.answer(id), body, now() - at)) for id, body in block]
        return block

    def name(self, request):
        return self.codec.lists.names.get(request.id, request.id)

    def answer(self, login, request):
        message = self.codec.lists.request(request.id)
        if not message:
            print(f"request {request.id} stands in no list", flush=True)
            return []
        try:
            values = Record(self.codec.read(message, request.body))
        except (struct.error, UnicodeDecodeError) as error:
            print(f"{message.name} does not fit its list: {error}", flush=True)
            return []
        manner = "usual" if message.name in UPKEEP else self.manner
        self.note(message, values)
        if manner == "silent":
            return None
        login.player.refresh()
        before = login.player.as_now()
        answers = self.decide(login, message, values, manner)
        print(message.name, "->", " ".join(name for name, _ in answers) or "nothing", flush=True)
        if self.manner == "tagged":
            answers = [(name, self.tagged(login.player, given)) for name, given in answers]
        pushed, login.pushed = login.pushed, []
        try:
            return self.messages(login, message.name, answers, values) + pushed
        except TooLarge as error:  # as the request's own number was
            print(f"{message.name}: {error}, so nothing of it is kept", flush=True)
            login.player.go_back(before)
            login.player.save()
            return [self.message(*refusal) for refusal in self.refusal(message, kit.NOT_POSSIBLE)] + pushed

    @staticmethod
    def tagged(player, given):
        from tagged_names import tagged  # once the rules are loaded
        club = player.shown("GC_Load_Club_Info").get("clubInfo", {})
        names = {player.shown("GC_Loading_Role")["roleInfoBean"]["name"], club.get("clubName", "")}
        return tagged(given, frozenset(names | {each["name"] for each in player.state["neighbours"]["list"]}))

    def note(self, message, values):
        """For a test that asks which requests have come."""
        if self.heard is not None and message.name not in UPKEEP:
            shown = (f"{name}={json.dumps(value, default=list, ensure_ascii=False)}" for name, value in values.items()
                     if name not in ("optionalData", "transactionId", *message.secret))
            self.heard.append(" ".join([message.name, *shown]))

    def decide(self, login, message, request, manner):
        """[(name, fields)]"""
        player = login.player
        usual = message.answers[0] if message.answers else None
        feedback = player.answers.get(usual, {}).get("feedback", kit.SUCCESS)
        if manner == "refuse" or feedback != kit.SUCCESS:
            return self.refusal(message, kit.NOT_POSSIBLE if manner == "refuse" else feedback)
        turn, answers = kit.Turn(player, login), []
        if message.name in kit.RULES:
            act = self.let_in if message.name in ENTRANCES else self.act
            try:
                answers = act(turn, message.name, kit.RULES[message.name], request)
            except kit.Refused as refused:
                return self.refusal(message, refused.feedback)
            except NotKept:  # the client tells the player of a full disk, and asks again until there is room
                raise
            except Exception as error:  # a mistake in the rule: without a reply the client would ask on and on
                self.report(login, message.name, kit.RULES[message.name], error)
                return self.refusal(message, kit.NOT_POSSIBLE)
        answers = [(each, None) if isinstance(each, str) else each for each in answers or message.answers]
        return [(name, self.shown(player, name, request, manner) if given is None else given)
                for name, given in turn.pushed + answers]

    def let_in(self, turn, name, rule, asked):
        """The same as act(), but decided anew without the steps that fail. They have another chance the next time."""
        login, pushed = turn.login, turn.pushed
        login.left_out, left_out = set(), set()
        while True:
            turn.failed = {}
            try:
                return self.act(turn, name, rule, asked)
            except Stumbled:
                pushed.clear()
                turn.dealt.clear()
                # What fails after the first one may do so because of it.
                failed = dict(list(turn.failed.items())[:None if left_out else 1])
                left_out |= failed.keys()
                login.left_out = left_out
                for step, error in failed.items():
                    self.report(login, name, step, error)

    def report(self, login, name, step, error):
        """Tells of what a request has gone on without, once a login."""
        what = step if isinstance(step, str) else f"{step.__module__}.{step.__name__}"
        if self.is_strict:
            is_quiet = isinstance(error, kit.Refused)
            raise RuntimeError(f"{name} is refused by {what}").with_traceback(error.__traceback__) if is_quiet else error
        if what not in login.reported:
            login.reported.add(what)
            print(f"gameserver failed: {name} of player {login.uid} goes on without {what}\n{''.join(traceback.format_exception(error))}",
                  end="", file=sys.stderr, flush=True)  # also for those who only play

    def act(self, turn, name, rule, asked):
        """Runs a rule and what follows on it, and returns its answers. It changes everything or, if it is refused, nothing."""
        before, noted = turn.player.as_now(), turn.login.as_now()
        try:
            answers = list(rule(turn, asked) or ())
            for follow in kit.AFTER.get(name, []) + kit.AFTER.get("*", []):
                turn.step(follow, name)
            if turn.failed:
                raise Stumbled
            turn.player.save()
        except Exception as error:
            turn.player.go_back(before)
            turn.login.go_back(noted)
            if turn.failed:
                raise Stumbled from None
            if isinstance(error, NoRow):  # the request's own id
                print(f"{name}: {error}", flush=True)
                raise kit.Refused() from None
            raise
        if self.dealt is not None:
            self.dealt += turn.dealt
        return answers

    def command(self, uid, line):
        """What a game master asks for comes with the next reply. Returns whether it could be done."""
        from rules import console  # once the rules are loaded

        def obey(turn, line):
            console.obey(turn, line)
            try:
                self.written(turn)
            except ValueError:  # more than a message can hold, with which the player could never sign in again
                raise kit.Refused() from None

        with self.lock:
            login = self.logins.get(uid)
            if not login:
                return False
            login.player.refresh()
            turn = kit.Turn(login.player, login)
            try:
                self.act(turn, "gmCommand", obey, line)
            except kit.Refused:
                return False
            self.push_later(turn)
            return True

    def push_later(self, turn):
        """Lets what a turn without a request has pushed come with the next reply."""
        turn.login.pushed += self.written(turn)

    def written(self, turn):
        """What it has pushed, as messages."""
        return [self.message(name, turn.player.shown(name) if values is None else values) for name, values in turn.pushed]

    def refusal(self, message, feedback):
        """A request whose line names no answer is refused by one that says nothing else."""
        names = [name for name in message.answers if self.codec.lists.answers[name].field("feedback")]
        return [(names[0] if names else "GC_User_Unusual", {"feedback": feedback})]

    def shown(self, player, name, request, manner):
        values = player.shown(name)
        if name not in player.answers and name not in player.samples.answers:
            values = values | self.echo(name, request)
        return without_lists(values) if manner == "empty" else values

    def echo(self, name, request):
        """The answer's numbers and texts that the request has too. What a notice of rewards calls its type is their source."""
        if name == "GC_Sys_Reward":
            return {}
        asked = {field.lower(): value for field, value in request.items()}
        same = {field: asked[field.name.lower()] for field in self.codec.lists.answers[name].fields
                if field.name.lower() in asked and not field.is_list}
        return {field.name: value for field, value in same.items() if self.codec.takes(field, value)}

    def messages(self, login, asked, answers, request):
        """All but those that can't be written: what the request has done is kept, and must not be asked for again."""
        written = []
        for name, given in answers:
            try:
                written.append(self.message(name, given, request))
            except ValueError as error:
                if isinstance(error, TooLarge) and asked not in ENTRANCES:
                    raise
                self.report(login, asked, name, error)
        return written

    def message(self, name, given, request=None):
        """(id, payload)"""
        answer = self.codec.lists.answers[name]
        usual = {"feedback": kit.SUCCESS} if answer.field("feedback") else {}
        return answer.id, self.codec.write(answer, usual | self.echo(name, request or {}) | given)
