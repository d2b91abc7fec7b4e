#!/usr/bin/env python3
"""Writes the C++ of the game's messages: a header for each module, and a few large sources, since many small
ones would compile far longer.

write_messages.py FOLDER COUNT     writes FOLDER/protocol/*.h and messages_1.cpp to messages_COUNT.cpp
"""
import functools
import hashlib
import re

import lists
import messages as model

NUMBERS = {"uint8": "uint8_t", "int16": "int16_t", "int32": "int32_t", "int64": "int64_t"}
TIMES_LEFT = {("int64", "ms"): "MillisecondsLeft", ("int32", "ms"): "MillisecondsLeft32",
              ("int32", "s"): "SecondsLeft32"}
KINDS = {"uint8": "UInt8", "int16": "Int16", "int32": "Int32", "int64": "Int64", "string": "Text"}


def file_name(module):
    return re.sub(r"(?<=[a-z0-9])(?=[A-Z])", "_", module).lower()


def class_name(message):
    return message.name + ("_Msg" if isinstance(message, model.Answer) else "")


def item_type(field):
    if field.unit:
        return "Deadline"
    # Some fields are called like a class: then only the full name means the class.
    return f"Shared<game::{field.type}>" if field.is_record else NUMBERS.get(field.type, "std::string")


def member_type(field):
    return f"Shared<List<{item_type(field)}>>" if field.is_list else item_type(field)


def parameter(field):
    if field.is_list:
        return f"const List<{item_type(field)}>& {field.name}"
    if field.is_record:
        return f"const game::{field.type}& {field.name}"
    return f"{NUMBERS.get(field.type, 'std::string_view')} {field.name}"


def made(message):
    """The members that a new object holds, empty. Those that never travel are none until they are set."""
    return [field for field in message.fields if field.is_list or field.is_record]


def has_block(message):
    """Whether it has an optional block of its own. A record that adds no field to its base has none."""
    return message.has_optional and not (message.base and not message.fields)


def declared_class(message):
    text = [f"struct {class_name(message)} : {message.base or 'MessageRecord'} {{"]
    if made(message):
        text.append(f"  {class_name(message)}();")
    text += ["  const RecordType& Type() const override;", "  static const RecordType kType;"]
    for field in message.fields + message.local:
        zero = " = 0" if member_type(field) in NUMBERS.values() else ""
        text.append(f"  {member_type(field)} {field.name}{zero};")
    if has_block(message):
        text += ["  int16_t optionalSize = 0;", "  OptionalData optionalData;"]
    return [*text, "};\n"]


def run_length(fields):
    """How many numbers of one type the codec can take in one go."""
    def shape(field):
        return field.type, field.is_list, field.unit

    if fields[0].is_list or fields[0].unit or fields[0].type not in NUMBERS:
        return 1
    length = 1
    while length < min(len(fields), 255) and shape(fields[length]) == shape(fields[0]):
        length += 1
    return length


def field_rows(message, owner):
    """The codec's table of the fields. Those without an owner are in no object: the table serves the log."""
    def place(name):
        return f"offsetof({owner}, {name})" if owner else "0"

    for number, field in enumerate(message.fields):
        kind = ("Record" if field.is_record else KINDS[field.type]) + "List" * field.is_list
        if field.unit:
            kind = TIMES_LEFT[field.type, field.unit]
        record = f"&{field.type}::kType" if field.is_record else "nullptr"
        secret = "true" if field.name in message.secret else "false"
        yield (f'    {{"{field.name}", {record}, {place(field.name)}, 0, FieldKind::{kind}, '
               f"{run_length(message.fields[number:])}, {secret}}},")
    if has_block(message):
        yield (f'    {{"optionalData", nullptr, {place("optionalData")}, {place("optionalSize")}, '
               "FieldKind::Optional, 1, true},")


def least_size(messages, message):
    """The bytes of a message in which all texts, lists and blocks are empty."""
    def size(field):
        if field.is_list or field.type == "string":
            return 4
        if field.type == "optional":
            return 2
        return least_size(messages, field.type) if field.is_record else model.NUMBERS[field.type]

    return sum(map(size, messages.layout(message)))


def record_type(messages, message, name, owner=None):
    """The definition of `name`, a RecordType."""
    rows = list(field_rows(message, owner))
    table = f"k_{message.name}_fields"
    if rows:
        yield from (f"constexpr FieldType {table}[] = {{", *rows, "};")
    values = [f'"{message.name}"', message.id or 0, f"&{message.base}::kType" if message.base else "nullptr",
              table if rows else "{}", least_size(messages, message)]
    if owner:
        calls = ("Make",) if isinstance(message, model.Answer) else ("Make", "Get", "ReadList", "WriteList", "Item")
        values += [f"RecordClass<{owner}>::{call}" for call in calls]
    yield f"constinit const RecordType {name}{{{', '.join(map(str, values))}}};"


def defined_class(messages, message):
    name = class_name(message)
    yield from record_type(messages, message, f"{name}::kType", name)
    yield f"const RecordType& {name}::Type() const {{ return kType; }}"
    if made(message):
        members = (f"{field.name}(Make{member_type(field)}())" for field in made(message))
        yield f"{name}::{name}() : {', '.join(members)} {{}}"


def sender(operation, request, owner=None):
    """A sender's declaration, or with an owner its definition."""
    taken = request.arguments
    if taken is None:
        taken = [field for field in request.fields if field.name != "transactionId"]
    parameters = ", ".join(map(parameter, taken)) + ", " * bool(taken)
    if not owner:
        return f"  static void {operation}({parameters}bool needWait = true, RequestEnded ended = {{}});"
    transaction = f"Requests().GenAsnycTransactionId({request.id})"
    values = "".join(f", {field.name if field in taken else transaction}" for field in request.fields)
    ended = "LockInputUntil(std::move(ended))" if request.locks else "std::move(ended)"
    return (f"void {owner}::{operation}({parameters}bool needWait, RequestEnded ended) "
            f"{{ Send({request.id}, needWait, {ended}{values}); }}")


@functools.cache
def data_types():
    """{name: number}. The sources get the numbers, so that a new type compiles none of them again."""
    return {entry.words[0]: entry.words[1] for line in lists.read(model.FOLDER.parent / "data_types.enum")
            for entry in line.lines}


def answer_row(answer):
    kind, *rest = answer.route
    data_type, payload = rest if kind == "publish" else ("NONE", "msg")
    form = {"msg": "Message", "empty": "Empty"}.get(payload, "Number")
    route = " ".join(answer.route).title().replace(" ", "") if kind == "call" else kind.title()
    return (f"    {{&{class_name(answer)}::kType, AnswerRoute::{route}, DataType{{{data_types()[data_type]}}}, "
            f"AnswerType::{form}, {payload if form == 'Number' else 0}}},")


class Module:
    def __init__(self, messages, name):
        def own(group):
            return [message for message in group.values() if message.module == name]

        self.messages, self.name = messages, name
        self.records = sorted(own(messages.records), key=lambda record: record.base is not None)
        self.answers = own(messages.answers)
        self.requests = [request for request in own(messages.requests) if request.id is not None]
        self.senders = {request.name: request for request in self.requests} | {
            operation: messages.requests[request] for module, operation, request in messages.senders
            if module == name}

    def header(self):
        common = ['#include "protocol/common.h"'] * (self.name != "Common")
        text = ["#pragma once\n", '#include "net/request_sink.h"', *common, '#include "protocol/record.h"',
                "\nnamespace game {\n", *(f"struct {record.name};" for record in self.records), ""]
        for message in self.records + self.answers:
            text += declared_class(message)
        if self.senders:
            text += [f"struct {self.name}CGMessage {{", *(sender(*one) for one in self.senders.items()), "};\n"]
        return "\n".join([*text, "}  // namespace game\n"])

    def source(self):
        for message in self.records + self.answers:
            yield from defined_class(self.messages, message)
        for operation, request in self.senders.items():
            yield sender(operation, request, f"{self.name}CGMessage")
        for request in self.requests:
            yield from record_type(self.messages, request, f"k_{request.name}")


def write_source(path, table, modules):
    types = [f"    &k_{request.name}," for module in modules for request in module.requests]
    answers = [answer for module in modules for answer in module.answers if answer.id is not None]
    types += [f"    &{class_name(answer)}::kType," for answer in answers]
    routes = [answer_row(answer) for answer in answers if answer.route != ("unread",)]
    replies = [f"    {{{request.id}, {id}}}," for module in modules for request in module.requests
               for id in (module.messages.answers[name].id for name in request.answers) if id is not None]
    lists.write(path, "\n".join([
        '#include "protocol/message_table.h"', '#include "protocol/record_class.h"',
        *(f'#include "protocol/{file_name(module.name)}.h"' for module in modules),
        '\n#pragma GCC diagnostic ignored "-Winvalid-offsetof"\n\nnamespace game {\n',
        *(line for module in modules for line in module.source()),
        "constexpr const RecordType* kTypes[] = {", *types, "};",
        "constexpr AnswerType kAnswers[] = {", *routes, "};",
        "constexpr ExpectedAnswer kReplies[] = {", *replies, "};",
        f"extern const MessageTable {table};\nconstinit const MessageTable {table}{{kTypes, kAnswers, kReplies}};",
        "\n}  // namespace game\n"]))


def check(messages):
    """What only the C++ asks of the lists."""
    for answer in messages.answers.values():
        if answer.route[:1] == ("publish",) and answer.route[1] not in data_types():
            raise answer.line.error(f"{answer.route[1]} is no data type")
    for group in (messages.records, messages.requests, messages.answers):
        for message in group.values():
            for field in message.fields + message.local:
                if field.is_record and messages.records[field.type].module not in (message.module, "Common"):
                    raise message.line.error(f"several modules use {field.type}: move it to common.msg")


def main(folder, count):
    folder /= "protocol"
    messages = model.read()
    check(messages)
    ids = "".join(f"    {name} = {id},\n" for id, name in sorted(messages.names.items()))
    lists.write(folder / "message_ids.h",
                "#pragma once\n\n#include <cstdint>\n\nnamespace game {\n\n"
                f"struct NetMessageType {{\n  enum : int16_t {{\n{ids}  }};\n}};\n\n}}  // namespace game\n")

    modules = [Module(messages, name) for name in messages.modules]
    sources = [[] for _ in range(count)]
    for module in modules:
        lists.write(folder / f"{file_name(module.name)}.h", module.header())
        # By the name, so that a new module or field shifts no other.
        sources[hashlib.md5(module.name.encode()).digest()[0] % len(sources)].append(module)
    for number, source in enumerate(sources, 1):
        write_source(folder / f"messages_{number}.cpp", f"kMessages{number}", source)

    tables = [f"kMessages{number}" for number in range(1, len(sources) + 1)]
    lists.write(folder / "message_tables.cpp",
                '#include "protocol/message_table.h"\n\nnamespace game {\n\n'
                f"extern const MessageTable {', '.join(tables)};\n\n"
                f"std::vector<const MessageTable*> MessageTables() {{ return {{&{', &'.join(tables)}}}; }}\n"
                "\n}  // namespace game\n")


if __name__ == "__main__":
    lists.run(main)
