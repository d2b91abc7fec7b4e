"""Message bodies from and to plain values, by the layouts of the message lists."""
import pathlib
import struct
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1] / "gen"))
import messages  # noqa: E402

NUMBERS = {"uint8": ">B", "int16": ">h", "int32": ">i", "int64": ">q"}
PACK = {kind: struct.Struct(form).pack for kind, form in NUMBERS.items()}


class TooLarge(ValueError):
    """A number that its field can't hold."""


class Codec:
    def __init__(self):
        self.lists = messages.read()
        self.layouts = {}  # by message: the fields and their names

    def write(self, message, values):
        """The body of a message. Fields without a value are 0 or empty; one that cannot take its value raises
        ValueError."""
        if message not in self.layouts:
            fields = self.lists.layout(message)
            self.layouts[message] = fields, {field.name for field in fields}
        fields, names = self.layouts[message]
        name = getattr(message, "name", message)
        if not isinstance(values, dict):
            raise ValueError(f"{name} takes its fields by name, not {values!r}")
        if not values.keys() <= names:
            raise ValueError(f"{name} has no {', '.join(sorted(values.keys() - names))}")
        out = []
        for field in fields:
            value = values.get(field.name)
            try:
                if field.is_list:
                    items = value or []
                    out.append(struct.pack(">i", len(items)))
                    out += [self.write_one(field, item) for item in items]
                else:
                    out.append(self.write_one(field, value))
            except (struct.error, TypeError, AttributeError) as error:
                kind = TooLarge if isinstance(value, int) and field.type in NUMBERS and not field.is_list else ValueError
                raise kind(f"{name}.{field.name} takes {field.words()}, not {value!r}") from error
        return b"".join(out)

    def write_one(self, field, value):
        if field.type in PACK:
            return PACK[field.type](value or 0)
        if field.type == "string":
            text = (value or "").encode()
            return struct.pack(">i", len(text)) + text
        if field.type == "optional":
            block = bytes(value or [])
            return struct.pack(">h", len(block)) + block
        return self.write(field.type, value or {})

    def takes(self, field, value):
        try:
            self.write_one(field, value)
            return True
        except (struct.error, TypeError, AttributeError, ValueError):
            return False

    def read(self, message, body):
        """The fields of a request; what does not fit its layout raises struct.error."""
        values, end = self.read_fields(self.lists.layout(message), body, 0)
        if end != len(body):
            raise struct.error(f"{len(body) - end} bytes too many in {message.name}")
        return values

    def later(self, message, body, passed):
        """The body when it is sent once more after so many milliseconds: of each time that much less is left."""
        def age(fields, values):
            for field in fields:
                value = values[field.name]
                if field.is_record:
                    for each in value if field.is_list else [value]:
                        age(self.lists.layout(field.type), each)
                elif field.unit and value > 0:
                    values[field.name] = max(value - passed // (1 if field.unit == "ms" else 1000), 1)
            return values
        return self.write(message, age(self.lists.layout(message), self.read(message, body)))

    def read_fields(self, fields, body, at):
        values = {}
        for field in fields:
            if field.is_list:
                (count,), at = struct.unpack_from(">i", body, at), at + 4
                items = values[field.name] = []
                for _ in range(count):
                    item, at = self.read_one(field, body, at)
                    items.append(item)
            else:
                values[field.name], at = self.read_one(field, body, at)
        return values, at

    def read_one(self, field, body, at):
        if field.type in NUMBERS:
            form = NUMBERS[field.type]
            return struct.unpack_from(form, body, at)[0], at + struct.calcsize(form)
        if field.type in ("string", "optional"):
            form = ">i" if field.type == "string" else ">h"
            (size,), at = struct.unpack_from(form, body, at), at + struct.calcsize(form)
            if not 0 <= size <= len(body) - at:
                raise struct.error(f"{field.name} of {size} bytes")
            data = bytes(body[at:at + size])
            return data.decode() if field.type == "string" else data, at + size
        return self.read_fields(self.lists.layout(field.type), body, at)
