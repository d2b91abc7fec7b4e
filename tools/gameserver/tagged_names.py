"""Names that look like markup and are as wide as can be, as players may choose them: the client has to show them as they are."""
import functools
import re

from filling import CLUBS, PEOPLE
from rules.people import clubs, strangers

TAGGED = "[u]WWWWWWWWWWW"
BEFORE, BEHIND = r"(?:^|(?<=[|,;#&]))", r"(?=$|[|,;#&])"  # a log's values stand in one text


@functools.cache
def pattern(others):
    firsts, lasts = strangers.FIRST_NAMES, sum(strangers.RARER_NAMES, strangers.LAST_NAMES)
    single = "|".join(map(re.escape, {*PEOPLE, *CLUBS, *clubs.CLUB_NAMES, *others} - {""}))
    return re.compile(f"{BEFORE}(?:(?:{'|'.join(firsts)}) (?:{'|'.join(lasts)})|{single}){BEHIND}")


def tagged(value, others):
    """A plain value in which everybody and every club has that name; `others` are called so besides those made up."""
    if isinstance(value, dict):
        return {name: tagged(each, others) for name, each in value.items()}
    if isinstance(value, (list, tuple)):
        return [tagged(each, others) for each in value]
    return pattern(others).sub(TAGGED, value) if isinstance(value, str) else value
