"""What the server does wrong when it is told to."""
import fnmatch
import random
from dataclasses import dataclass, fields, replace


@dataclass
class Faults:
    lose: float = 0  # percent of the replies that never arrive
    delay: float = 0  # seconds that replies are late at most
    repeat: float = 0  # percent of the replies instead of which the one before comes again
    cut: float = 0  # percent of the replies that end early
    scramble: float = 0  # percent of the replies with wrong bytes
    missing: str = ""  # files of the resource server that are not there, as a pattern such as *.zip
    stop: str = ""  # files that end in the middle
    stall: str = ""  # files that stop arriving in the middle
    change: str = ""  # files with other bytes than they should have

    def changed(self, words):
        """The same with some values replaced, given as texts by name; a wrong one raises ValueError."""
        kinds = {field.name: field.type for field in fields(self)}
        unknown = set(words) - set(kinds)
        if unknown:
            raise ValueError(f"no {', '.join(sorted(unknown))}; there are {', '.join(kinds)}")
        return replace(self, **{name: kinds[name](word) for name, word in words.items()})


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
