"""What the beginners' guide points with. Units are canvas pixels."""
from interface import PAD, S, Piece, rounded
from paper import circle, path

INK, GLOVE, CUFF, GOLD = '3A2A38', 'FFF8E8', 'CB4630', 'F7C65A'


def keep(save, name, piece, border=None):
    piece.drop(1.5 * S, 4 * S, 4 * S, .45)
    save('guide/' + name, piece.image(), margin=PAD * S, exact=True,
         border=border and [(side + PAD) * S for side in border])


def glove(save):
    """The tip of its finger lies in the middle of the upper edge."""
    def hand(grow):
        part = lambda x, y, w, h, r: rounded(x - grow, y - grow, w + 2 * grow, h + 2 * grow, r + grow)
        return [part(46, 4, 20, 66, 10), part(62, 36, 17, 36, 8), part(76, 41, 16, 34, 8), part(89, 48, 15, 34, 7),
                part(44, 56, 60, 42, 18), path('M32 58L54 84', 18 + 2 * grow)]
    u = Piece(112, 120)
    for part in hand(3.5) + [rounded(46.5, 90.5, 55, 29, 9)]:
        u.lay(part, INK, edge=0)
    for part in hand(0):
        u.lay(part, GLOVE, edge=0)
    u.line('M65 44V60M78.5 47V62M91 54V66', 'BF9E68', .9, 2)
    u.lay(rounded(50, 94, 48, 22, 6), CUFF, lift=.5).lay(circle(88, 105, 4), GOLD, lift=.3)
    keep(save, 'glove', u)


def arrow(save):
    outline = 'M24 3L45 36H31V77H17V36H3Z'
    keep(save, 'arrow', Piece(48, 80).lay(path(outline, 6), INK, edge=0).lay(outline, GOLD, edge=0), (42, 0, 8, 0))


def bubble(save):
    keep(save, 'bubble', Piece(64, 64).lay(rounded(0, 0, 64, 64, 18), GLOVE), (20,) * 4)
    tail = Piece(32, 30).lay('M0 0H32L28 12L16 30L4 12Z', GLOVE, edge=0)
    save('guide/tail', tail.image(), margin=PAD * S, exact=True)


ALL = (glove, arrow, bubble)
