"""The server's clock, which can be put ahead, and the game's days."""
import contextlib
import datetime
import json
import os
import time

from game_tables import table

MINUTE, HOUR, DAY = 60_000, 3_600_000, 86_400_000  # milliseconds
YEAR = 365 * DAY
LONGEST_LEAP = 30 * DAY  # of a clock that is ahead; a computer's that began in 2000 for a moment leaps by decades
ahead = 0  # hours
BEGINS_AHEAD = int(os.environ.get("CLOCK_AHEAD", 0))  # seconds, as for the game that started the server
steady = None  # a SteadyClock, where players are kept


def now():
    """In milliseconds."""
    computers = int((time.time() + BEGINS_AHEAD + ahead * 3600) * 1000)
    return steady.after(computers) if steady else computers


def by_the_computer():
    """The same without the days that this clock goes on ahead, since the computer's was put back."""
    return now() - (steady.days * DAY if steady else 0)


def fitting(seconds):
    """A moment in seconds for a message, which has 32 bits for it: from January 2038 on it is the last that fits."""
    return min(seconds, 2 ** 31 - 1)


class SteadyClock:
    """Never goes back, or what players have begun would wait for a time that was never right. If the computer's clock is
    put back by less than an hour, this one waits for it; otherwise it goes on, ahead by whole days, which begin as before. Those
    stay as many until the computer's has caught up: one less each day, and every evening would be the same one. The last one
    stays until the computer's has a day that this one hasn't shown."""

    def __init__(self, path):
        self.path, self.newest, self.days, self.latest = path, 0, 0, 0
        with contextlib.suppress(OSError, ValueError, TypeError):
            newest, days, latest = [*map(int, json.loads(path.read_text())), 0, 0][:3]  # older versions kept less
            if newest < (time.time() + BEGINS_AHEAD) * 1000 + 100 * YEAR:  # no clock was ever as wrong as that
                self.newest, self.days, self.latest = newest, days, latest

    def after(self, computers):
        behind = self.newest - computers
        has_caught_up = day_of(computers) > day_of(self.newest) if self.days == 1 else behind <= HOUR
        if has_caught_up:
            self.days = 0
        elif not -HOUR <= self.days * DAY - behind <= LONGEST_LEAP:  # put back, or right again
            self.days = -(-behind // DAY)
        self.newest = max(self.newest, computers + self.days * DAY)
        return self.newest

    def latest_day(self, day):
        """This one, or the latest so far, if the computer has been taken to a zone further west since that began."""
        self.latest = max(self.latest, day)
        return self.latest

    def keep(self):
        """Before what holds its times."""
        new = self.path.with_suffix(".new")
        new.write_text(json.dumps([self.newest, self.days, self.latest]))
        os.replace(new, self.path)


def regained(count, since, every, most):
    """(count, since) of what comes back by itself, one after another, until there are enough."""
    steps = (now() - since) // every
    return max(count, min(count + steps, most)), since + steps * every


def begin():
    """When a day begins, on the clock face of the server's zone."""
    return datetime.timedelta(hours=table("constantTemplateVO").rows[0].refreshTime)


def day_of(moment):
    """The number of the game's day. It changes when the client logs out to begin anew."""
    return (datetime.datetime.fromtimestamp(moment / 1000) - begin()).toordinal()


def hour_of(moment):
    """On the clock face of the server's zone."""
    return datetime.datetime.fromtimestamp(moment / 1000).hour


def this_day():
    """Never goes back either."""
    day = day_of(now())
    return steady.latest_day(day) if steady else day


def weekday_of(day):
    """Monday 1 to Sunday 7."""
    return (day - 1) % 7 + 1


def week_of(moment):
    """Weeks begin on Monday."""
    return (day_of(moment) - 1) // 7


def this_week():
    return (this_day() - 1) // 7


def moment_of(day, hour):
    """When the clock face shows this hour on a day; right also when the clocks change until then."""
    return int((datetime.datetime.fromordinal(day) + datetime.timedelta(hours=hour)).timestamp() * 1000)


def day_begins(number):
    return moment_of(number, table("constantTemplateVO").rows[0].refreshTime)


def week_begins(number):
    return day_begins(number * 7 + 1)


def until_day(number):
    """Milliseconds."""
    return day_begins(number) - now()


def free_again(waits):
    """When what is free after so long is free the next time. What is free once a day is so from the next day's beginning on, however
    late it was used."""
    return now() + (until_day(this_day() + 1) if waits == DAY else waits)


def free_left(moment, waits):
    """How long that still takes. Older saves may have noted a later moment."""
    return min(max(0, moment - now()), free_again(waits) - now())


def zone():
    """The server's offset from universal time, as +08:00."""
    offset = time.strftime("%z", time.localtime(now() / 1000))
    return f"{offset[:3]}:{offset[3:]}"
