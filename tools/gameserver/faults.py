"""What the server does wrong when it is told to."""
import fnmatch
import random
from dataclasses import dataclass, field, fields, replace


def fault(default, explained):
    return field(default=default, metadata={"explained": explained})


@dataclass
class Faults:
    lose: float = fault(0, "percent of the replies that never arrive")
    delay: float = fault(0, "seconds that replies are late at most")
    repeat: float = fault(0, "percent of the replies instead of which the one before comes again")
    cut: float = fault(0, "percent of the replies that end early")
    scramble: float = fault(0, "percent of the replies with wrong bytes")
    ahead: float = fault(0, "hours that its clock is ahead: 24 shows the next day")
    missing: str = fault("", "files of the resource server that are not there, as a pattern such as *.zip")
    stop: str = fault("", "files that end in the middle")
    stall: str = fault("", "files that stop arriving in the middle")
    change: str = fault("", "files with other bytes than they should have")

    @classmethod
    def explained(cls):
        return "\n".join(f"  {each.name:<10} {each.metadata['explained']}" for each in fields(cls))

    def changed(self, words):
        """The same with some values replaced, given as texts by name; a wrong one raises ValueError."""
        kinds = {each.name: each.type for each in fields(self)}
        values = {}
        for name, word in words.items():
            if name not in kinds:
                raise ValueError(f"there is no {name}, but {', '.join(kinds)}")
            try:
                values[name] = kinds[name](word)
            except ValueError:
                raise ValueError(f"{name} takes a number, not {word!r}") from None
        return replace(self, **values)

    def __str__(self):
        return " ".join(f"{name}={value}" for name, value in vars(self).items() if value) or "no faults"


def happens(percent):
    return random.random() * 100 < percent


def meant(pattern, file):
    return bool(pattern) and fnmatch.fnmatch(file, pattern)


def damaged(data):
    """A few bytes changed, the length kept."""
    data = bytearray(data)
    for _ in range(min(len(data), 4)):
        data[random.randrange(len(data))] ^= random.randrange(1, 256)
    return bytes(data)
