"""Prize wheels, and the parts of the slot machine. Units are canvas pixels."""
import math

from interface import PAD, S, Piece, rounded
from paper import circle

SIDE, PAPERS = 440, ('CB4630', 'F8EBD1', '2F7F7A', 'EFAE3C', '5D4270')
GOLD, EDGE, DARK, POLE = 'F0B13F', 'A96E1C', '3F2E4B', '7A4A33'


def keep(save, name, piece, alpha=.42):
    piece.drop(1.5 * S, 4 * S, 4 * S, alpha)
    save('wheels/' + name, piece.image(), margin=PAD * S, exact=False)


def slice_of(centre, radius, first, last):
    """From one angle to another, in degrees clockwise from the top."""
    at = lambda angle: (centre + radius * math.sin(math.radians(angle)), centre - radius * math.cos(math.radians(angle)))
    (x0, y0), (x1, y1) = at(first), at(last)
    return f'M{centre} {centre}L{x0:.1f} {y0:.1f}A{radius} {radius} 0 0 1 {x1:.1f} {y1:.1f}Z'


def disc(slots):
    """The middle of the first slot is at the top."""
    def draw(save):
        c, step = SIDE / 2, 360 / slots
        u = Piece(SIDE, SIDE).lay(circle(c, c, c), EDGE, edge=.5).lay(circle(c, c, c - 4), GOLD, lift=.3).lay(
            circle(c, c, c - 18), DARK, lift=0)
        colours = PAPERS if slots % 5 == 0 else PAPERS[:3]
        for slot in range(slots):
            u.lay(slice_of(c, c - 20, (slot - .5) * step, (slot + .5) * step), colours[slot % len(colours)], lift=.35, edge=.8)
        u.lay(circle(c, c, 52), EDGE, lift=.8).lay(circle(c, c, 47), GOLD, lift=.2).lay(circle(c, c, 36), 'F8EBD1', lift=0)
        keep(save, f'disc_{slots}', u, alpha=0)  # it turns, and its shadow must not
    return draw


def pointer(save):
    keep(save, 'pointer', Piece(56, 64).lay('M28 64L4 22A26 26 0 1 1 52 22Z', '8C2A20', edge=.5).lay(
        'M28 58L7 20A22 22 0 1 1 49 20Z', 'CB4630', lift=.3).lay(circle(28, 22, 9), GOLD, lift=.3))


def lamps(save):
    for name, colour, glow in (('lamp_off', '7A5F86', 'A48CB0'), ('lamp_on', 'FFC978', 'FFF4DC')):
        keep(save, name, Piece(24, 24).lay(circle(12, 12, 12), '241830', edge=.4).lay(circle(12, 12, 9), colour, lift=0).lay(
            circle(10, 9, 3.5), glow, lift=0, edge=0), alpha=.3)


def lever(save):
    """It is pulled around its lower end."""
    keep(save, 'lever', Piece(60, 220).lay(rounded(24, 40, 12, 180, 5), POLE, lift=.4).lay(circle(30, 30, 30), '8C2A20', edge=.5).lay(
        circle(30, 27, 27), 'CB4630', lift=.3).lay(circle(21, 18, 7), 'E98A74', lift=0, edge=0))


ALL = (disc(10), disc(6), pointer, lamps, lever)
