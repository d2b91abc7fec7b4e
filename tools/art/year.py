"""The old year, a calendar that won't go, with a face for each mood; and the cup of fortune sticks."""
from buildings import GOLD, POLE, Stand, poly, rect
from paper import circle

PAGE, EDGE, GLOW = '54323F', 'E4D3B0', 'FFD25A'
FACES = {
    'idle': (('M78 142H126A24 22 0 0 1 78 142ZM154 142H202A24 22 0 0 1 154 142Z', 0), ('M98 200Q140 232 182 200Q140 214 98 200Z', 0)),
    'attack': ((poly((78, 130), (128, 150), (120, 168), (88, 160)) + poly((202, 130), (152, 150), (160, 168), (192, 160)), 0),
               ('M96 198L110 214L125 198L140 214L155 198L170 214L184 198V222Q140 244 96 222Z', 0)),
    'cast': ((circle(102, 150, 22) + circle(178, 150, 22), 0), (circle(140, 210, 18), 0)),
    'hurt': (('M86 134l32 32M118 134l-32 32M162 134l32 32M194 134l-32 32', 9), ('M96 212q11 -18 22 0t22 0t22 0t22 0', 8))}


class Boss(Stand):
    folder, rim_width = 'bosses/', 3.6

    def __init__(self):
        super().__init__(280, 300, k=1.6)

    def face(self, mood):
        for shape, stroke in FACES[mood]:
            self.lay(shape, GLOW, 0, stroke=stroke)
        return self


def body():
    b = Boss()
    b.lay('M40 150Q8 156 12 196', POLE, .6, stroke=18).lay('M240 150Q272 144 268 104', POLE, .6, stroke=18)
    b.lay(circle(13, 200, 14), EDGE, .5).lay(circle(268, 98, 14), EDGE, .5)
    b.lay(rect(84, 262, 38, 30) + rect(158, 262, 38, 30), POLE)
    for low in (10, 5, 0):
        b.lay(rect(38 + low / 2, 60, 204, 204 + low), EDGE, .4)
    b.lay('M36 56H244V236L212 264H36Z', PAGE).lay('M244 236H212V264Z', EDGE, .6)
    b.lay('M104 46L146 2L176 46Z', '2F7F7A', .6).lay(circle(146, 8, 8), GOLD, .4)
    b.lay(rect(36, 46, 208, 52), '8C2F30', .5)
    b.icon('hourglass', 140, 73, 40, EDGE)  # looks the same in a mirrored picture
    for x in (60, 92, 188, 220):
        b.lay(rect(x - 4, 34, 8, 26), GOLD, .5)
    return b


def year(save):
    body().done(save, 'old_year_plain')
    body().face('idle').done(save, 'old_year')


def faces(save):
    """On the same canvas as the body, so that they lie right on it."""
    for mood in FACES:
        b = Boss().face(mood)
        at = [(b.foot[0] + b.margin) * b.px / 2, (b.foot[1] + b.margin) * b.px / 2]
        save(f'bosses/old_year_{mood}', b.image(2), pivot=at)


class Cup(Stand):
    folder = 'props/'


def cup(save):
    """Of bamboo; the sticks stand in it."""
    b = Cup(110, 190)
    b.lay('M16 74a39 12 0 1 0 78 0a39 12 0 1 0 -78 0Z', '24351F')
    for x, top, lean, tip in ((36, 22, -12, 'C4452F'), (46, 8, -5, 'C4452F'), (56, 18, 1, GOLD), (65, 4, 7, 'C4452F'), (74, 20, 13, 'C4452F')):
        b.lay(f'M{x} 80L{x + lean} {top}', 'F4E3C3', .4, stroke=6).lay(f'M{x + lean} {top}l{-lean * .14} 12', tip, 0, stroke=6)
    tube = 'M16 74a39 12 0 0 0 78 0V170a39 12 0 0 1 -78 0Z'
    b.lay(tube, '5B8A50').lay('M14 116a41 12 0 0 0 82 0v9a41 12 0 0 1 -82 0Z', '3F6B45', .4)
    b.lay('M26 84V174', '7DA85F', 0, stroke=5)
    b.lay(circle(57, 152, 15), 'FFF4DC', .3)
    b.icon('clover', 57, 152, 24, 'C4452F', 0)
    b.done(save, 'fortune_cup')


ALL = (year, faces, cup)
