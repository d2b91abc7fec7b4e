"""The game's messages as schema/messages lists them.

    module Club
    record ClubLog time:int64 names:string[]           # [] is a list
    record ClubRank : RankInfo score:int32             # all of RankInfo, then its own fields
    record ClubGift left:int64:ms wait:int32:s         # what is left of a time, in this unit: becomes a Deadline
      local shown:int32                                # a member that never travels
      secret score                                     # fields that no log may show
    req 20014 CG_Join_Club id:int64 -> GC_Join_Club    # what the server answers, the usual answer first
      declared id:int32                                # the layout of the request's class, if it is another
      arguments id                                     # what the sender takes, if that is not every field
      locks                                            # no touch counts until the request has ended
    send CG_Enter as CG_Join_Club                      # a second sender of the same request
    ans 20015 GC_Join_Club state:int16 -> call         # see Answer.route
    id 20099 CG_Left_Over                              # an id of which only the name is known

Every answer starts with `feedback:int32`, unless the line places it elsewhere or says `without feedback`, and
every message and record ends with an optional block, unless it says `without optional`. A message without an
id has "-" in its place. Long lines go on in the lines below them.
"""
import pathlib
from collections import namedtuple

import lists

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "schema" / "messages"
NUMBERS = {"uint8": 1, "int16": 2, "int32": 4, "int64": 8}  # bytes on the wire
TIMES_LEFT = (("int64", "ms"), ("int32", "ms"), ("int32", "s"))
OPTIONS = ("declared", "arguments", "local", "locks", "secret", "without")
LEAST_WORDS = {"module": 2, "record": 2, "req": 3, "ans": 3, "id": 3, "send": 4}  # by the first one of a line


class Field(namedtuple("Field", "name type is_list unit", defaults=("",))):
    """`type` is one of NUMBERS, "string", a record's name, or "optional", the block that ends a message. `unit` is
    "ms" or "s" where the number is what is left of a time."""

    __slots__ = ()

    @property
    def is_record(self):
        return self.type not in NUMBERS and self.type not in ("string", "optional")

    def words(self):
        """The type in words, as tools/schema tells it."""
        if self.is_list:
            return f"list of {self.type}"
        return f"{self.type} record" if self.is_record else self.type


OPTIONAL = Field("optionalData", "optional", False)
FEEDBACK = Field("feedback", "int32", False)


class Message:
    """A record, request or answer."""

    def __init__(self, module, line, name, id=None):
        self.module, self.line, self.name, self.id = module, line, name, id
        self.base = None  # a record's base record
        self.fields = []  # in wire order
        self.local = []
        self.secret = ()  # names of fields that no log may show
        self.has_optional = True

    def field(self, name):
        return next((field for field in self.fields if field.name == name), None)


class Request(Message):
    declared = None  # the fields of its class, where the sender writes others
    arguments = None  # the fields that its sender takes; the rest it fills itself
    answers = ()  # names, the usual one first
    locks = False


class Answer(Message):
    """`route` says what follows a successful answer:
    none                    nothing
    call [always | first]   its handler; always: after a refusal too; first: also before the player hears of the
                            refusal, which the handler then tells itself
    publish TYPE PAYLOAD    the data hub tells the screens; PAYLOAD is msg, empty or a number
    unread                  no receiver: the answer is logged and skipped
    """

    route = ()


class Messages:
    def __init__(self):
        self.modules = []
        self.records, self.requests, self.answers = {}, {}, {}  # by name
        self.names = {}  # id -> name, of all messages
        self.senders = []  # (module, operation, request), the second names of requests

    def request(self, id):
        """The request with this id, or None."""
        return self.requests.get(self.names.get(id))

    def answer(self, id):
        return self.answers.get(self.names.get(id))

    def layout(self, message):
        """All that travels, in order: the base record's part first, and the optional blocks in their places.
        Takes a message or a record's name."""
        if isinstance(message, str):
            message = self.records[message]
        layout = self.layout(message.base) if message.base else []
        if message.base and not message.fields:
            return layout
        return layout + message.fields + ([OPTIONAL] if message.has_optional else [])


def all_words(line):
    """Long lines go on in the lines below them."""
    return line.words + [word for more in line.lines for word in all_words(more)]


def parse_field(word, line):
    name, colon, kind = word.partition(":")
    kind, left, unit = kind.partition(":")
    if not name or not colon or not kind or left and (kind, unit) not in TIMES_LEFT:
        raise line.error(f"{word} is no field")
    return Field(name, kind.removesuffix("[]"), kind.endswith("[]"), unit)


def parse_fields(words, line):
    return [parse_field(word, line) for word in words if word != "nothing"]


def parse_message(module, line):
    """`req 20014 CG_Join_Club id:int64 -> GC_Join_Club` with the lines below it."""
    words = line.words + [word for more in line.lines if more.words[0] not in OPTIONS
                          for word in all_words(more)]
    kind = {"record": Message, "req": Request, "ans": Answer}[words.pop(0)]
    id = None
    if kind is not Message:
        id = words.pop(0)
        if id != "-" and not (id.isdigit() and int(id) < 1 << 15):
            raise line.error(f"{id} is no message id, which ends at {(1 << 15) - 1}")
        id = None if id == "-" else int(id)
    message = kind(module, line, words.pop(0), id)
    if words[:1] == [":"]:
        message.base = words[1]
        words = words[2:]
    message.fields = parse_fields([word for word in words if ":" in word], line)
    words = [word for word in words if ":" not in word]
    if words and words.pop(0) != "->":
        raise line.error("fields are written name:type, and what follows the message stands behind ->")
    if kind is Request:
        message.answers = tuple(words)
    elif kind is Answer:
        message.route = tuple(words)
    elif words:
        raise line.error("nothing follows a record")

    without = []
    for option in line.lines:
        name, *rest = all_words(option)
        if name == "declared":
            message.declared = parse_fields(rest, option)
        elif name == "local":
            message.local = parse_fields(rest, option)
        elif name == "arguments":
            message.arguments = [message.field(word) for word in rest]
            if None in message.arguments:
                raise option.error("an argument is no field of the request")
        elif name == "locks":
            message.locks = True
        elif name == "secret":
            message.secret = tuple(rest)
        elif name == "without":
            without += rest
    message.has_optional = "optional" not in without
    if kind is Answer and "feedback" not in without and not message.field("feedback"):
        message.fields.insert(0, FEEDBACK)
    return message


def check(messages):
    """Every name that a line mentions exists."""
    for group in (messages.records, messages.requests, messages.answers):
        for message in group.values():
            if message.base and message.base not in messages.records:
                raise message.line.error(f"no record {message.base}")
            for field in message.fields + message.local + (getattr(message, "declared", None) or []):
                if field.unit and isinstance(message, Request):
                    raise message.line.error(f"{field.name}: only answers say what is left of a time")
                if field.is_record and field.type not in messages.records:
                    raise message.line.error(f"no record {field.type}")
    for request in messages.requests.values():
        for name in request.answers:
            if name not in messages.answers:
                raise request.line.error(f"no answer {name}")
    for answer in messages.answers.values():
        forms = {"none": 1, "unread": 1, "publish": 3}
        known = answer.route in (("call",), ("call", "always"), ("call", "first")) or (
            answer.route and len(answer.route) == forms.get(answer.route[0]))
        if bool(answer.route) != (answer.id is not None) or answer.route and not known:
            raise answer.line.error("answers with an id have one of the routes none, call, publish, unread")


def read(folder=FOLDER):
    messages = Messages()
    module, taken = None, []
    for line in lists.read_all(folder, "*.msg"):
        kind = line.words[0]
        if kind not in LEAST_WORDS:
            raise line.error(f"{kind} begins no line")
        if len(line.words) < LEAST_WORDS[kind]:
            raise line.error(f"{kind} says too little; tools/gen/messages.py shows each kind of line")
        if kind == "module":
            module = line.words[1]
            messages.modules.append(module)
            continue
        if kind == "send":
            messages.senders.append((module, line.words[1], line.words[3]))
            continue
        if kind == "id":
            id, name = int(line.words[1]), line.words[2]
        else:
            message = parse_message(module, line)
            id, name = message.id, message.name
            group = {"record": messages.records, "req": messages.requests, "ans": messages.answers}[kind]
            if name in group:
                raise line.error(f"{name} stands twice")
            group[name] = message
        if id is not None:
            if id in messages.names:
                taken.append((line, id, messages.names[id]))
            messages.names[id] = name
    for line, id, name in taken:
        raise line.error(f"{id} is {name} already; {max(messages.names) + 1} is free")
    check(messages)
    return messages


def as_json(messages=None):
    """What tools/schema --json prints of the messages."""
    messages = messages or read()

    def fields(them):
        return [[field.name, field.words()] for field in them]

    def about(message):
        return {"id": message.id, "module": message.module}

    return {
        "records": {name: {"base": record.base, "fields": fields(record.fields)}
                    for name, record in messages.records.items()},
        "requests": {name + "_Msg": about(request) | {
                         "fields": fields(request.fields if request.declared is None else request.declared),
                         "sent": None if request.declared is None else fields(request.fields)}
                     for name, request in messages.requests.items()},
        "answers": {name + "_Msg": about(answer) | {"fields": fields(answer.fields)}
                    for name, answer in messages.answers.items()},
    }
