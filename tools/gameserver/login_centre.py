"""The login centre: guests, accounts, the servers and the notices. Its scripts take their fields as a dict."""
import contextlib
import hashlib
import hmac
import json
import os
import pathlib
import secrets
import sys

import filling
from clock import DAY, HOUR, now
from kept import before, put_aside, stamp, write_whole
from player import FIRST_UID
from samples import read_json

CLOSED, NEW, BUSY = 0, 1, 2
# id: (name, state). New accounts begin on the last one.
SERVERS = dict(enumerate(zip(filling.SERVERS, (CLOSED, BUSY, NEW)), 1))
HOME = max(SERVERS)
PLAYERS_PER_SERVER = 1_000_000
REPAIR = 22 * HOUR  # how long that of a day takes
NOTICES = read_json(pathlib.Path(__file__).with_name("notices.json"))  # by the language's number
LOGIN_EXPIRED, SERVER_CLOSED = 20001, 20003
ENGLISH = "10"
# What the scripts answer instead of a login.
NO_DEVICE, WRONG_LOGIN = "1101", "11"
NO_NAME, NO_PASSWORD, NAME_TAKEN = "1003", "1004", "16"
CODE_SENT, NO_ADDRESS, ADDRESS_TAKEN = "2100", "2101", "2106"
PASSWORD_SENT, UNKNOWN_NAME, OTHER_ADDRESS, WRONG_CODE = "2400", "2408", "2411", "2409"
EASILY_READ = "abcdefghjkmnpqrstuvwxyz23456789"


def state_of(server):
    """One is closed until the day's repair has ended."""
    state = SERVERS[server][1]
    return BUSY if state == CLOSED and now() % DAY >= REPAIR else state


def digest(secret, salt):
    return hashlib.scrypt(secret.encode(), salt=salt.encode(), n=1 << 12, r=8, p=1).hex()


def salted(password):
    """What an account keeps of it."""
    salt = secrets.token_hex(16)
    return {"salt": salt, "password": digest(password, salt)}


def fits(password, kept):
    return hmac.compare_digest(digest(password, kept.get("salt", "")), kept.get("password", ""))


def guest_name(device):
    """A device's id is all that a guest logs in with, so it is not kept as it is."""
    return "guest " + hashlib.sha256(device.encode()).hexdigest()


def read_accounts(path, is_whole=True):
    """By name. An entry that is none raises ValueError, or is left out where the list need not be whole."""
    accounts = read_json(path)
    odd = [name for name, account in accounts.items() if not is_account(account)]
    if odd and is_whole:
        raise ValueError(f"{path}: {odd[0]} is no account")
    return {name: account for name, account in accounts.items() if name not in odd}


def is_account(entry):
    return (isinstance(entry, dict) and type(entry.get("uid")) is int and isinstance(entry.get("servers"), list)
            and all(type(server) is int for server in entry["servers"])
            and all(isinstance(entry.get(field, ""), str) for field in ("salt", "password", "email")))


def server_of(player_uid):
    """Where LoginCentre.player_id() has put this player."""
    return player_uid // PLAYERS_PER_SERVER or HOME


class LoginCentre:
    def __init__(self, players, folder=None):
        self.players = players
        self.path = folder and folder / "accounts.json"
        self.known, self.read_at = {}, None
        self.login_codes = {}  # by uid
        self.mailed_codes = {}  # by account, or by the e-mail address that is to be one
        self.letters = folder and folder / "letters.txt"

    @property
    def accounts(self):
        """As the last game on this folder has left them, by name: "uid", "servers" (with a role, oldest first), and
        for all but guests "salt", "password", "email"."""
        at = self.path and stamp(self.path)
        if self.path and (not at or at != self.read_at):
            self.read()
        return self.known

    def read(self):
        """A list that is damaged or lost is written again at once, as it was before."""
        try:
            self.known, self.read_at = read_accounts(self.path), stamp(self.path)
            return
        except FileNotFoundError:
            aside = None
        except ValueError as error:
            aside = put_aside(self.path, error)
        copy = before(self.path)
        for path, is_whole in ((copy, True), (aside, False), (copy, False)) if aside else ((copy, False),):
            with contextlib.suppress(OSError, ValueError):
                if accounts := read_accounts(path, is_whole):
                    self.known = accounts
                    break
        if self.known:
            self.save()

    def save(self):
        """What can't be kept has not happened."""
        if not self.path:
            return
        try:
            write_whole(self.path, json.dumps(self.known, indent=2) + "\n")
            self.read_at = stamp(self.path)
        except OSError:
            self.known, self.read_at = {}, None
            raise

    def create(self, name, password=None, email=""):
        uid = max((account["uid"] for account in self.accounts.values()), default=FIRST_UID - 1) + 1
        while any(self.players.has_kept(self.player_id(uid, server)) for server in SERVERS):
            uid += 1
        account = self.accounts[name] = {"uid": uid, "servers": []}
        if password is not None:
            account.update(salted(password), email=email)
        self.save()
        return account

    def with_uid(self, uid):
        return next((account for account in self.accounts.values() if account["uid"] == uid), None)

    def player(self, uid, server):
        return self.players.player(self.player_id(uid, server))

    def player_id(self, uid, server):
        """An account has a player on each server; the one on the home server has the account's uid."""
        return uid if server == HOME else uid + server * PLAYERS_PER_SERVER

    def member_id(self, uid, player):
        """A player as clubs and forts know him: by account and server."""
        return uid * 10_000 + server_of(player.uid)

    def signed_in(self, account, success=0):
        """What a script answers to a login: its code, the account, and the role on each server."""
        uid = account["uid"]
        code = self.login_codes[uid] = secrets.token_hex(16)
        roles = []
        for server in account["servers"]:
            role = self.player(uid, server).shown("GC_Loading_Role").get("roleInfoBean", {})
            name = role.get("name", "").replace("&", "").replace("|", "")
            roles.append(f"{server}|{name}|{role.get('lv', 0)}|{role.get('image', 0)}")
        return "&".join([str(success), str(uid), code, *(roles or ["0"])])

    def proves(self, uid, code):
        """Whether this is the code of the account's last login."""
        return uid in self.login_codes and hmac.compare_digest(self.login_codes[uid].encode(), code.encode())

    # For the game server.

    def admit(self, uid, code, server):
        """(refusal or 0, whether it is a guest)"""
        if not self.proves(uid, code):
            return LOGIN_EXPIRED, False
        if server not in SERVERS or state_of(server) == CLOSED:
            return SERVER_CLOSED, False
        account = self.with_uid(uid)
        account["servers"] = [each for each in account["servers"] if each != server] + [server]
        self.save()
        return 0, "password" not in account

    def bind(self, guest_uid, uid, code):
        """Gives a guest's roles to an account without any; the device begins anew."""
        guest, account = self.with_uid(guest_uid), self.with_uid(uid)
        if not self.proves(uid, code) or account["servers"] or "password" in guest or "password" not in account:
            return False
        for field in ("uid", "servers"):
            guest[field], account[field] = account[field], guest[field]
        self.save()
        del self.login_codes[uid]
        return True

    # The scripts.

    def guest_login(self, fields):
        if not fields.get("IDFA"):
            return NO_DEVICE
        name = guest_name(fields["IDFA"])
        return self.signed_in(self.accounts.get(name) or self.create(name))

    def sample_login(self, fields):
        """The first account. One that is made here is no guest, and no password opens it."""
        if not self.with_uid(FIRST_UID):
            self.create("sample")["password"] = ""
        return self.signed_in(self.with_uid(FIRST_UID))

    def login(self, fields):
        """A password from a letter takes the place of the forgotten one when it is first used."""
        account, password = self.accounts.get(fields.get("userName"), {}), fields.get("passWord", "")
        if fits(password, account.get("mailed", {})):
            account.update(account.pop("mailed"))
            self.save()
            self.burn_letters(password)
        return self.signed_in(account) if fits(password, account) else WRONG_LOGIN

    def register(self, fields):
        name, password = fields.get("userName"), fields.get("passWord")
        if not name or not password:
            return NO_PASSWORD if name else NO_NAME
        if name in self.accounts:
            return NAME_TAKEN
        return self.signed_in(self.create(name, password, fields.get("bindEmail", "")))

    def write_to(self, name, text):
        """Nothing leaves this machine: who plays here finds his letters beside his progress and where the game was started."""
        letter = f"To {name}: {text}"
        print(letter, file=sys.stderr, flush=True)
        if self.letters:
            with contextlib.suppress(OSError):
                descriptor = os.open(self.letters, os.O_WRONLY | os.O_APPEND | os.O_CREAT, 0o600)
                with open(descriptor, "a", encoding="utf-8") as file:
                    file.write(letter + "\n")

    def burn_letters(self, password):
        """What opens an account for good stands nowhere."""
        if self.letters and self.letters.exists():
            kept = [line for line in self.letters.read_text("utf-8").splitlines(True) if password not in line]
            self.letters.write_text("".join(kept), "utf-8")

    def write_code(self, name):
        self.mailed_codes[name] = f"{secrets.randbelow(10 ** 6):06d}"
        self.write_to(name, f"Your code is {self.mailed_codes[name]}.")

    def mail_code(self, fields):
        """The field `bindPhone` has the e-mail address."""
        email = fields.get("bindPhone")
        if not email or email in self.accounts:
            return ADDRESS_TAKEN if email else NO_ADDRESS
        self.write_code(email)
        return CODE_SENT

    def register_with_code(self, fields, success=2600, wrong_code=2609):
        email = fields.get("bindPhone")
        if email in self.accounts or self.mailed_codes.get(email) != fields.get("identifyCode", ""):
            return str(wrong_code)
        del self.mailed_codes[email]
        password = fields.get("passWord") or secrets.token_hex(16)
        return self.signed_in(self.create(email, password, email), success)

    def recover(self, fields):
        """Writes a new password to the account's own address. The old one opens it until that is used."""
        name, code = fields.get("userName"), fields.get("identifyCode")
        account = self.accounts.get(name, {})
        if "email" not in account or account["email"] != fields.get("bindEmail"):
            return OTHER_ADDRESS if "email" in account else UNKNOWN_NAME
        if code and self.mailed_codes.pop(name, None) != code:
            return WRONG_CODE
        password = "".join(secrets.choice(EASILY_READ) for _ in range(10))
        account["mailed"] = salted(password)
        self.save()
        self.write_to(name, f"Your new password is {password}. Learn it by heart: once you sign in with it, the one you forgot "
                            "no longer counts, and this letter is burned.")
        return PASSWORD_SENT

    def mail_recovery_code(self, fields, success=2300, unknown=2307, other_email=2309):
        name = fields.get("userName")
        account = self.accounts.get(name, {})
        if "email" not in account or account["email"] != fields.get("bindEmail"):
            return str(other_email if "email" in account else unknown)
        self.write_code(name)
        return str(success)

    def stop_notice(self, fields):
        closed = any(str(id) == fields.get("serverId") and state_of(id) == CLOSED for id in SERVERS)
        left = REPAIR - now() % DAY
        return f"36001&Maintenance_Title&Maintenance_Info&{left if closed else 0}"

    def notice(self, fields):
        """A text with {0} tells where the files lie of those who had to begin anew."""
        lost = "\\n".join(map(str, self.left_behind() + self.players.lost())).replace("&", "?").replace("|", "?")
        news = [(title, text.format(lost), *more) for title, text, *more in NOTICES.get(fields.get("language"), NOTICES[ENGLISH])
                if lost or "{0}" not in text]
        return "|".join("&".join(map(str, entry)) for entry in news)

    def left_behind(self):
        """The files of players whose account has been lost."""
        known = {account["uid"] for account in self.accounts.values()}
        files = self.path.parent.glob("*.json") if self.path else ()
        return [file for file in files if file.stem.isdigit() and int(file.stem) % PLAYERS_PER_SERVER not in known]

    SCRIPTS = {
        "newQuickerData.py": guest_login,
        "login.py": login,
        "registered.py": register,
        "registerFetchIdentifyCode.py": mail_code,
        "newPhoneRegister.py": register_with_code,
        "phoneRegister.py": lambda self, fields: self.register_with_code(fields, 2200, 2208),
        "findPassWord.py": recover,
        "findPassWordFetchIdentifyCode.py": mail_recovery_code,
        "getStopNotice.py": stop_notice,
        "clientNotice.py": notice,
        "clientConfig.py": lambda self, fields: "6400|#lanterns|https://forum.example|https://forum.example/bugs",
        "activeIDFA.py": lambda self, fields: "0&",
    }


def server_list(port):
    return ";".join(["200", *(f"{id},{name},127.0.0.1,{port},{state_of(id)},0" for id, (name, _) in SERVERS.items())])
