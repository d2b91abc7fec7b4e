"""The server's clock, which can be put ahead, and the game's days."""
import datetime
import time

from game_tables import table

MINUTE, HOUR, DAY = 60_000, 3_600_000, 86_400_000  # milliseconds
ahead = 0  # hours


def now():
    """In milliseconds."""
    return int((time.time() + ahead * 3600) * 1000)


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
    return day_of(now())


def weekday_of(day):
    """Monday 1 to Sunday 7."""
    return (day - 1) % 7 + 1


def week_of(moment):
    """Weeks begin on Monday."""
    return (day_of(moment) - 1) // 7


def this_week():
    return week_of(now())


def until_day(number):
    """Milliseconds, right also when the clocks change in between."""
    start = datetime.datetime.fromordinal(number) + begin()
    return int(start.timestamp() * 1000) - now()


def zone():
    """The server's offset from universal time, as +08:00."""
    offset = time.strftime("%z", time.localtime(now() / 1000))
    return f"{offset[:3]}:{offset[3:]}"
