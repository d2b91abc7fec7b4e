"""The game server behind the web server: logins, requests and their answers."""
import random
import struct
import threading

import fields
import packets
from rules import RULES

ROUND = 10000  # serials begin again


class Login:
    keyed = None  # the parameters of its packets, once it has asked for them

    def __init__(self):
        self.requests = 0
        self.answers = {}  # serial: (number of the request, block), so that none is applied twice


class Game:
    def __init__(self, player, packing):
        self.player, self.packing = player, packing
        self.codec = fields.Codec()
        self.lock = threading.Lock()
        self.login_id, self.login = 0, None

    def log_in(self):
        """One player, one login: the one before ends."""
        with self.lock:
            self.login_id, self.login = random.randrange(1, 1 << 31), Login()
            return self.login_id

    def forget(self):
        with self.lock:
            self.login = None

    def reply(self, packet):
        """The reply to a posted packet; None when it belongs to no login."""
        with self.lock:
            if not self.login:
                return None
            keyed = self.login.keyed  # a new one begins with the next packet
            data, with_key = self.packing.unpack(packet, keyed)
            request = packets.read_request(data)
            if request.login != self.login_id:
                return None
            block = self.block(request)
            confirmed = self.codec.write(self.codec.lists.answers["GC_Aync_Request"],
                                         {"feedback": 1000, "requestIdList": request.open})
            data = packets.answer_block(request.serial, [*block, (13001, confirmed)])
            return self.packing.pack(data, keyed if with_key else None, random.randrange(256))

    def block(self, request):
        """The answers to a request; the same ones when it comes again."""
        number, block = self.login.answers.get(request.serial, (-ROUND, None))
        if self.login.requests - number > ROUND // 2:
            block = self.answer(request)
            self.login.answers[request.serial] = (self.login.requests, block)
            self.login.requests += 1
        return block

    def answer(self, request):
        self.player.refresh()
        message = self.codec.lists.request(request.id)
        if not message:
            print(f"request {request.id} stands in no list", flush=True)
            return []
        try:
            values = self.codec.read(message, request.body)
        except (struct.error, UnicodeDecodeError) as error:
            print(f"{message.name} does not fit its list: {error}", flush=True)
            return []
        rule, usual = RULES.get(message.name), self.codec.lists.answer_to(request.id)
        if rule:
            answers = list(rule(self, self.login, values))
            self.player.save()
        else:
            answers = [(usual.name, None)] if usual else []
        print(message.name, "->", " ".join(name for name, _ in answers) or "nothing", flush=True)
        return [self.message(name, given, values) for name, given in answers if self.knows(name)]

    def knows(self, name):
        known = name in self.codec.lists.answers
        if not known:
            print(f"{self.player.path}: there is no {name}", flush=True)
        return known

    def message(self, name, given, request):
        answer = self.codec.lists.answers[name]
        usual = {"feedback": 1000, "transactionId": request.get("transactionId")}
        usual = {field: value for field, value in usual.items() if answer.field(field)}
        try:
            body = self.codec.write(answer, usual | (self.player.fields(name) if given is None else given))
        except fields.BadValue as error:
            print(f"{self.player.path}: {error}", flush=True)
            body = self.codec.write(answer, usual)
        return answer.id, body
