#!/usr/bin/env python3
"""Writes the C++ of the game's messages: one header a module, few large sources.

write_messages.py FOLDER     the sources are FOLDER/protocol/messages_0.cpp and so on, as many as --sources says
"""
import pathlib
import re
import sys

import lists
import messages as model

SOURCES = 8
NUMBERS = {"uint8": "uint8_t", "int16": "int16_t", "int32": "int32_t", "int64": "int64_t"}
KINDS = {"uint8": "UInt8", "int16": "Int16", "int32": "Int32", "int64": "Int64", "string": "Text"}
PRAGMAS = "// Written from schema/messages.\n"


def file_name(module):
    return re.sub(r"(?<=[a-z0-9])(?=[A-Z])", "_", module).lower()


def item_type(field):
    return NUMBERS.get(field.type) or ("std::string" if field.type == "string" else f"Shared<game::{field.type}>")


def member_type(field):
    return f"Shared<List<{item_type(field)}>>" if field.is_list else item_type(field)


def parameter(field):
    if field.is_list:
        return f"const List<{item_type(field)}>& {field.name}"
    if field.is_record:
        return f"const game::{field.type}& {field.name}"
    return f"{'std::string_view' if field.type == 'string' else NUMBERS[field.type]} {field.name}"


def class_name(message):
    return message.name + ("_Msg" if isinstance(message, model.Answer) else "")


def declared_class(message):
    """The struct of a record or answer."""
    name = class_name(message)
    text = [f"struct {name} : {message.base or 'MessageRecord'} {{"]
    if made(message):
        text.append(f"  {name}();")
    text += ["  const RecordType& Type() const override;", "  static const RecordType kType;"]
    for field in message.fields + message.local:
        text.append(f"  {member_type(field)} {field.name}{' = 0' if item_type(field) == member_type(field) and field.type in NUMBERS else ''};")
    if has_block(message):
        text += ["  int16_t optionalSize = 0;", "  OptionalData optionalData;"]
    return "\n".join(text + ["};"])


def has_block(message):
    return message.has_optional and not (message.base and not message.fields)


def made(message):
    """The members that a new object holds, empty: lists and records. A `local` record is none until set."""
    return [field for field in message.fields if field.is_list or field.is_record]


def field_rows(message, class_of=None):
    """The codec's table of the fields; without a class it serves the log alone."""
    fields = message.fields
    rows = []
    for place, field in enumerate(fields):
        kind = "Record" if field.is_record else KINDS[field.type]
        run = 1
        if field.is_list:
            kind += "List"
            kind = kind.replace("UInt8List", "Optional")
        elif field.type in NUMBERS:
            while place + run < len(fields) and fields[place + run][1:] == field[1:] and run < 255:
                run += 1
        record = f"&{field.type}::kType" if field.is_record else "nullptr"
        offset = f"offsetof({class_of}, {field.name})" if class_of else "0"
        secret = "true" if field.name in message.secret else "false"
        rows.append(f'    {{"{field.name}", {record}, {offset}, 0, FieldKind::{kind}, {run}, {secret}}},')
    if has_block(message):
        offsets = "offsetof({0}, optionalData), offsetof({0}, optionalSize)".format(class_of) if class_of else "0, 0"
        rows.append(f'    {{"optionalData", nullptr, {offsets}, FieldKind::Optional, 1, true}},')
    return rows


def least_size(messages, message):
    size = 0
    for field in messages.layout(message):
        if field.type == "optional":
            size += 2
        elif field.is_list or field.type == "string":
            size += 4
        elif field.is_record:
            size += least_size(messages, field.type)
        else:
            size += model.NUMBERS[field.type]
    return size


def record_type(messages, message, name, class_of=None):
    """The definition of `name`, a RecordType, and of its fields."""
    rows = field_rows(message, class_of)
    table = re.sub(r"\W", "_", name) + "_fields"
    text = [f"constexpr FieldType {table}[] = {{", *rows, "};"] if rows else []
    base = f"&{message.base}::kType" if message.base else "nullptr"
    calls = "nullptr, nullptr, nullptr, nullptr"
    if class_of:
        calls = f"RecordClass<{class_of}>::Make, "
        if isinstance(message, model.Answer):
            calls += "nullptr, nullptr, nullptr"
        else:
            calls += ", ".join(f"RecordClass<{class_of}>::{call}" for call in ("Get", "ReadList", "WriteList"))
    text.append(f'constinit const RecordType {name}{{"{message.name}", {message.id or 0}, {base}, '
                f"{table if rows else '{}'}, {least_size(messages, message)}, {calls}}};")
    return text


def defined_class(messages, message):
    name = class_name(message)
    text = record_type(messages, message, f"{name}::kType", name)
    text.append(f"const RecordType& {name}::Type() const {{ return kType; }}")
    if made(message):
        members = ", ".join(f"{field.name}(MakeShared<{member_type(field)[7:-1]}>())" for field in made(message))
        text.append(f"{name}::{name}() : {members} {{}}")
    return text


def sender(operation, request, owner=None):
    """A sender's declaration, or with an owner its definition."""
    taken = request.arguments
    if taken is None:
        taken = [field for field in request.fields if field.name != "transactionId"]
    wait, ended = ("", "") if owner else (" = true", " = {}")
    words = [parameter(field) for field in taken] + [f"bool needWait{wait}", f"RequestEnded ended{ended}"]
    if not owner:
        return f"  static void {operation}({', '.join(words)});"
    written = [field.name if field in taken else f"Requests().GenAsnycTransactionId({request.id})"
               for field in request.fields]
    call = ", ".join([str(request.id), "needWait", "std::move(ended)", *written])
    return f"void {owner}::{operation}({', '.join(words)}) {{ Send({call}); }}"


class Module:
    def __init__(self, messages, name):
        self.messages, self.name = messages, name
        self.records = [record for record in messages.records.values() if record.module == name]
        self.answers = [answer for answer in messages.answers.values() if answer.module == name]
        renamed = {operation: messages.requests[request] for module, operation, request in messages.senders
                   if module == name}
        self.requests = [request for request in messages.requests.values()
                         if request.module == name and request.id is not None]
        self.senders = {request.name: request for request in self.requests} | renamed
        self.records.sort(key=lambda record: record.base is not None)

    def header(self):
        text = [PRAGMAS + "#pragma once\n", '#include "net/request_sink.h"', '#include "protocol/record.h"']
        if self.name != "Common":
            text.append('#include "protocol/common.h"')
        text += ["\nnamespace game {\n"]
        text += [f"struct {record.name};" for record in self.records]
        text += [""] + [declared_class(message) + "\n" for message in self.records + self.answers]
        if self.senders:
            text += [f"struct {self.name}CGMessage {{",
                     *(sender(operation, request) for operation, request in self.senders.items()), "};\n"]
        return "\n".join(text) + "\n}  // namespace game\n"

    def weight(self):
        return sum(3 + len(message.fields) for message in self.records + self.answers + self.requests)

    def source(self):
        text = []
        for message in self.records + self.answers:
            text += defined_class(self.messages, message)
        return text + [sender(operation, request, f"{self.name}CGMessage")
                       for operation, request in self.senders.items()]


def check_homes(messages):
    for group in (messages.records, messages.requests, messages.answers):
        for message in group.values():
            for field in message.fields + message.local:
                home = messages.records[field.type].module if field.is_record else message.module
                if home not in (message.module, "Common"):
                    raise message.line.error(f"{field.type} belongs to {home}; what several modules use is in common.msg")


def ids(messages):
    constants = "\n".join(f"    {name} = {id}," for id, name in sorted(messages.names.items()))
    return (f"{PRAGMAS}#pragma once\n\n#include <cstdint>\n\nnamespace game {{\n\n"
            f"struct NetMessageType {{\n  enum : int16_t {{\n{constants}\n  }};\n}};\n\n}}  // namespace game\n")


def answer_row(answer):
    kind, *rest = answer.route
    route, name, payload, number = {"none": "None", "call": "Call", "publish": "Publish"}[kind], "nullptr", "Message", 0
    if rest == ["always"]:
        route = "CallAlways"
    elif kind == "publish":
        name = f'"{rest[0]}"'
        payload = {"msg": "Message", "empty": "Empty"}.get(rest[1], "Number")
        number = rest[1] if payload == "Number" else 0
    return f"    {{&{class_name(answer)}::kType, AnswerRoute::{route}, {name}, AnswerType::{payload}, {number}}},"


def table(messages, modules, number):
    """What one source adds to the table of all messages."""
    text, types, rows = [], [], []
    for module in modules:
        for request in module.requests:
            text += record_type(messages, request, request.name)
            types.append(f"    &{request.name},")
        for answer in module.answers:
            if answer.id is not None:
                types.append(f"    &{class_name(answer)}::kType,")
                if answer.route[0] != "unread":
                    rows.append(answer_row(answer))
    return ["\nnamespace {\n", *text, "constexpr const RecordType* kTypes[] = {", *types, "};",
            "constexpr AnswerType kAnswers[] = {", *rows, "};", "\n}  // namespace\n",
            f"extern const MessageTable kMessages{number};",
            f"constinit const MessageTable kMessages{number}{{kTypes, kAnswers}};"]


def tables():
    names = [f"kMessages{number}" for number in range(SOURCES)]
    return (PRAGMAS + '#include "protocol/message_table.h"\n\nnamespace game {\n\n'
            + f"extern const MessageTable {', '.join(names)};\n\n"
            + "std::vector<const MessageTable*> MessageTables() { return {&" + ", &".join(names) + "}; }\n"
            + "\n}  // namespace game\n")


def main(folder):
    folder = pathlib.Path(folder) / "protocol"
    messages = model.read()
    check_homes(messages)
    modules = [Module(messages, name) for name in messages.modules]
    lists.write(folder / "message_ids.h", ids(messages))
    lists.write(folder / "message_tables.cpp", tables())
    for module in modules:
        lists.write(folder / f"{file_name(module.name)}.h", module.header())

    # Sources of about equal length, so that they compile side by side.
    sources = [[] for _ in range(SOURCES)]
    for module in sorted(modules, key=lambda module: -module.weight()):
        min(sources, key=lambda source: sum(module.weight() for module in source)).append(module)
    for number, source in enumerate(sources):
        lists.write(folder / f"messages_{number}.cpp", "\n".join(
            [PRAGMAS + '#include "protocol/message_table.h"', '#include "protocol/record_class.h"',
             *(f'#include "protocol/{file_name(module.name)}.h"' for module in source),
             '\n#pragma GCC diagnostic ignored "-Winvalid-offsetof"\n\nnamespace game {\n',
             *(line for module in source for line in module.source()),
             *table(messages, source, number), "\n}  // namespace game\n"]))


if __name__ == "__main__":
    main(*sys.argv[1:])
