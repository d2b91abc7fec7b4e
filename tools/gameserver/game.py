"""The game server behind the web server: logins, requests and their answers."""
import random
import struct
import threading

import packets
from rules import RULES

ROUND = 10000  # serials begin again


class Login:
    keyed = None  # the parameters of its packets, once it has asked for them

    def __init__(self):
        self.requests = 0
        self.answers = {}  # serial: (number of the request, block), so that none is applied twice


class Game:
    def __init__(self, codec, player, packing):
        self.codec, self.player, self.packing = codec, player, packing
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
        """The reply to a posted packet; None when it cannot be read or belongs to no login."""
        with self.lock:
            if not self.login:
                print("refused: a packet, but nobody is logged in", flush=True)
                return None
            keyed = self.login.keyed  # a new one begins with the next packet
            try:
                data, with_key = self.packing.unpack(packet, keyed)
                request = packets.read_request(data)
            except (struct.error, IndexError, ValueError) as error:
                print(f"refused: a packet of {len(packet)} bytes that cannot be read: {error}", flush=True)
                return None
            if request.login != self.login_id:
                print(f"refused: {self.name(request)} of a login that has ended", flush=True)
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
        else:
            print(f"{self.name(request)} again: the same answers", flush=True)
        return block

    def name(self, request):
        return self.codec.lists.names.get(request.id, request.id)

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
        return [self.message(name, given, values) for name, given in answers]

    def message(self, name, given, request):
        answer = self.codec.lists.answers[name]
        usual = {"feedback": 1000, "transactionId": request.get("transactionId")}
        usual = {field: value for field, value in usual.items() if answer.field(field)}
        given = self.player.fields(name) if given is None else given
        return answer.id, self.codec.write(answer, usual | given)
