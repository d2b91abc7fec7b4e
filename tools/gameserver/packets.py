"""The packets of the game server: scrambled, compressed, and inside them requests and answer blocks.

Nothing here is taken from the client's code, so that client and server prove each other.
"""
import functools
import struct
from collections import namedtuple

import snappy

# A mode byte switches these steps on; a packet takes them in this order.
ROTATE, RECODE, KEY_STREAM, COMPLEMENT = 0x01, 0x02, 0x04, 0x08
# How the key is walked, and by how many bytes it is shortened.
BACKWARDS, SHORTENED = 0x10, {0x20: 3, 0x40: 5}
# In a packet's first byte: made with the login's own parameters; how far to rotate; where in the key to start.
KEYED, ROTATION, KEY_START = 0x80, 0x3F, {0x01: 8, 0x04: 4, 0x10: 2, 0x40: 1}
XOR_KEY = 0x5A17
COMPLEMENTS = bytes((255 - byte - XOR_KEY % 255) % 256 for byte in range(256))
ACKNOWLEDGE = 13000  # the message that ends each request


@functools.lru_cache(1 << 16)
def digits(value, two):
    """A number as digits of six bits, the lowest first. The first one is marked if it stands for two bytes."""
    written, marks = [value & 63 | two], [0x80, 0xC0]
    while value := value >> 6:
        written.append(marks.pop(0) | value & 63)
    return bytes(written)


class Transform(namedtuple("Transform", "mode pq e d key")):
    """How packets are scrambled: by the steps that `mode` switches on. RECODE multiplies by `e` modulo `pq`, and by `d` on
    the way back; KEY_STREAM mixes in the bytes of `key`."""

    def encode(self, data, first):
        if self.mode & ROTATE and data:
            distance = (first & ROTATION) % len(data)
            data = data[distance:] + data[:distance]
        if self.mode & RECODE:
            units = struct.unpack(f"<{len(data) // 2}H", data[:len(data) & ~1])
            last = [digits(data[-1] * self.e % self.pq, 0)] if len(data) % 2 else []
            data = b"".join([digits(unit * self.e % self.pq, 64) for unit in units] + last)
        return bytes([first]) + self.complement(self.apply_key(data, first))

    def decode(self, packet):
        first, data = packet[0], packet[1:]
        data = self.apply_key(self.complement(data), first)
        if self.mode & RECODE:
            data = self.units(data)
        if self.mode & ROTATE and data:
            distance = (first & ROTATION) % len(data)
            data = data[-distance:] + data[:-distance] if distance else data
        return data

    def units(self, data):
        """The bytes that were written as digits."""
        out, at = bytearray(), 0
        while at < len(data):
            size = 2 if data[at] & 64 else 1
            value, shift = data[at] & 63, 6
            at += 1
            while at < len(data) and data[at] & 0x80:
                value |= (data[at] & 63) << shift
                shift += 6
                at += 1
            out += (value * self.d % self.pq & (1 << 8 * size) - 1).to_bytes(size, "little")
        return bytes(out)

    def apply_key(self, data, first):
        if not self.mode & KEY_STREAM or not self.key:
            return data
        size = len(self.key)
        place, step = sum(start for bit, start in KEY_START.items() if first & bit), 1
        if self.mode & BACKWARDS:
            place, step = place + size - 1, size - 1
        stream = [self.key[(place + step * i) % size] for i in range(size)]
        stream = stream[:size - sum(less for flag, less in SHORTENED.items() if self.mode & flag)]
        stream = bytes(stream) * (len(data) // len(stream) + 1)
        return (int.from_bytes(data, "big") ^ int.from_bytes(stream[:len(data)], "big")).to_bytes(len(data), "big")

    def complement(self, data):
        return data.translate(COMPLEMENTS) if self.mode & COMPLEMENT else data


UNKEYED = Transform(ROTATE | RECODE | COMPLEMENT, 65537, 40503, 62995, b"")


class Packing(namedtuple("Packing", "compress scramble")):
    """What the login check has told the client to do with its packets."""

    def unpack(self, packet, keyed):
        """The packet's content, and whether it was made with `keyed`, the login's own parameters."""
        with_key = bool(self.scramble and keyed and packet[0] & KEYED)
        if self.scramble:
            packet = (keyed if with_key else UNKEYED).decode(packet)
        if self.compress:
            try:
                packet = snappy.uncompress(packet)
            except Exception as error:  # the library's errors have no common base
                raise ValueError("it does not unpack") from error
        return packet, with_key

    def pack(self, data, keyed, first):
        if self.compress:
            data = snappy.compress(data)
        if not self.scramble:
            return data
        return keyed.encode(data, first | KEYED) if keyed else UNKEYED.encode(data, first & ~KEYED)


# `open`: the serials that the client wants confirmed.
Request = namedtuple("Request", "serial login id body open")


def read_request(data):
    serial, login, length, id = struct.unpack_from(">hiih", data)
    end = 6 + length
    size, acknowledge, count = struct.unpack_from(">Hhi", data, end)
    if length < 6 or acknowledge != ACKNOWLEDGE or end + 2 + size != len(data) or size - 2 * count not in (8, 10):
        raise struct.error("a request's lengths do not fit")
    return Request(serial, login, id, data[12:end], struct.unpack_from(f">{count}h", data, end + 8))


def answer_block(serial, messages):
    """`messages` are (id, payload)."""
    return struct.pack(">hB", serial, len(messages)) + b"".join(
        struct.pack(">ih", 6 + len(payload), id) + payload for id, payload in messages)
