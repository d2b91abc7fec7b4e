"""The messaging service, the social network and the orders of purchases. Each place takes the game and the form; None refuses."""
import hmac
import json
import urllib.parse

from kit import TRANSLATIONS, Turn, now, this_day
from rules import charge

ME = "Wick Lampwright"
PLAYING = ["Ada Featherstone", "Basil Orrery", "Clementine Vale"]
FRIENDS = PLAYING + ["Dorian Ash", "Elsie & Co", "Fenwick Reed", "Greta Moss"]
PLACES = {}  # what serves each address
NOT_SIGNED_IN, REFUSED, ORDERED = "6002", "6001", "6000"  # the replies to an order


def guests(social):
    """The friends who have come by the player's invitation, with the day on which they did."""
    return {name: day for name, day in social.get("joins", {}).items() if name in FRIENDS and day <= this_day()}


def playing(social):
    return [*PLAYING, *guests(social)]


def with_token(name):
    """function(chat, form) serves this address for whoever names the token of his login."""
    def add(function):
        def serve(game, form):
            given = form.get("token", "").encode()
            login = next((each for each in game.logins.values() if hmac.compare_digest(each.room_token.encode(), given)), None)
            return login and function(login.player.state.get("chat", {}), form)
        PLACES[name] = serve
    return add


@with_token("room/login")
def log_in(chat, form):
    return "0"


@with_token("room/history")
def history(chat, form):
    return json.dumps(chat.get("room", [])[::-1][:int(form["count"])])


@with_token("room/translate")
def translate(chat, form):
    return TRANSLATIONS.get(form["text"], {}).get(form["language"], form["text"])


PLACES["social/me"] = lambda game, form: f"100,{ME}"
PLACES["social/friends"] = lambda game, form: json.dumps(
    {"fbname": ME, "friends": ";".join(f"{101 + index},{name}," for index, name in enumerate(FRIENDS))})


def login_of(game, form):
    """Of the player whom the form names, with what may have been changed in his file."""
    login = game.logins.get(int(form.get("passportId") or 0))
    if login:
        login.player.refresh()
    return login


def script(name, code):
    """function(state, name, friends) returns the fields of this script's reply, which begins with the code."""
    def add(function):
        def serve(game, form):
            login = login_of(game, form)
            if not login:
                return None
            state = login.player.state.setdefault("social", {"name": "", "invited": []})
            state.setdefault("joins", dict.fromkeys(state["invited"], this_day()))
            if state.get("sentOn") != this_day():
                state.update(sentOn=this_day(), sent=[])
            friends = [urllib.parse.unquote(each) for each in form.get("fbFriendNames", "").split("|") if each]
            fields = function(state, urllib.parse.unquote(form.get("fbName", "")), friends)
            login.player.save()
            return ";".join([str(code), *("|".join(each) for each in fields)])
        PLACES[name] = serve
    return add


@script("buildFaceBook.py", 20500)
def link(state, name, friends):
    state["name"] = name
    return []


@script("addFaceBookFriend.py", 20600)
def invite(state, name, friends):
    """Whoever is invited plays from the next day on."""
    state["invited"] = sorted({*state["invited"], *friends})
    state["joins"] = dict.fromkeys(friends, this_day() + 1) | state["joins"]
    return [state["invited"]]


@script("sendFaceBookFriend.py", 20700)
def friend_state(state, name, friends):
    return [state["invited"], playing(state), state["sent"]]


@script("checkFaceBook.py", 20800)
def link_state(state, name, friends):
    return [[state["name"]]]


@script("sendFaceBookVim.py", 20900)
def send_stamina(state, name, friends):
    state["sent"] = sorted({*state["sent"], *friends} & {*playing(state)})
    return [state["invited"], playing(state), state["sent"]]


def order(game, form):
    """A number, under which rules/charge.py finds the product."""
    login = login_of(game, form)
    if not login:
        return NOT_SIGNED_IN
    product = int(form.get("productId") or 0)
    if not charge.is_for_sale(Turn(login.player, login), product):
        return REFUSED
    orders = login.player.state.setdefault("orders", {})
    number = orders["last"] = orders.get("last", 0) + 1
    orders.setdefault("open", {})[str(number)] = [product, now()]
    login.player.save()
    return f"{ORDERED}&{number}"


PLACES["chargeOrderServlet.py"] = order
APPLE_TAKEN, APPLE_MISSING, GOOGLE_TAKEN, GOOGLE_MISSING = "6200", "6203", "8900", "8901"  # the replies to a receipt
# No store stands behind this server, so it can only believe a receipt.
PLACES["chargeAppstore.py"] = lambda game, form: APPLE_TAKEN if form.get("chargeData") else APPLE_MISSING
PLACES["chargeAndroidgoogle.py"] = lambda game, form: GOOGLE_TAKEN if form.get("purchaseToken") else GOOGLE_MISSING
