"""The landscapes behind figures, one for each kind of topic: a tile of sheets from the sky to the ground, open where the
sun shows through, and the layout that hangs it up. Positions are canvas pixels; 512, 360 is the middle of the horizon."""
import json
import os

import numpy as np

from paper import CONTENT, circle, path
from scenes import Scene, curve

WIDE, HIGH = 1024, 640


def crest(points, x):
    """How high a line through points is at x."""
    xs, ys = [], []
    p = [(a + k * WIDE, b) for k in (-1, 0, 1) for a, b in points]
    for i in range(1, len(p) - 2):
        (ax, ay), (bx, by), (cx, cy), (ex, ey) = p[i - 1:i + 3]
        for t in np.linspace(0, 1, 12, endpoint=False):
            q, w = 1 - t, (cx - ax) / 6
            xs.append(q ** 3 * bx + 3 * q * q * t * (bx + w) + 3 * q * t * t * (cx - (ex - bx) / 6) + t ** 3 * cx)
            ys.append(q ** 3 * by + 3 * q * q * t * (by + (cy - ay) / 6) + 3 * q * t * t * (cy - (ey - by) / 6) + t ** 3 * cy)
    return float(np.interp(x, xs, ys))


def pine(x, y, h):
    steps = ((.34, .36), (.2, .3), (.44, .66), (.3, .6), (.54, 1))
    right = ''.join(f'L{x + w * h / 2:.1f} {y - h + d * h:.1f}' for w, d in steps)
    left = ''.join(f'L{x - w * h / 2:.1f} {y - h + d * h:.1f}' for w, d in reversed(steps))
    return f'M{x} {y - h:.1f}{right}{left}Z'


def tree(x, y, h):
    return circle(x, y - h * .66, h * .34) + f'M{x - h * .05} {y - h * .4}h{h * .1}V{y + 4}h{-h * .1}Z'


def cactus(x, y, h):
    w = h * .2
    return (f'M{x - w / 2} {y + 4}V{y - h + w / 2}a{w / 2} {w / 2} 0 0 1 {w} 0V{y - h * .42}h{w * .5}V{y - h * .66}'
            f'a{w * .4} {w * .4} 0 0 1 {w * .8} 0V{y - h * .25}H{x + w / 2}V{y + 4}Z')


def star(x, y, r):
    return f'M{x} {y - r}l{r * .28} {r * .72}l{r * .72} {r * .28}l{-r * .72} {r * .28}l{-r * .28} {r * .72}l{-r * .28} {-r * .72}l{-r * .72} {-r * .28}l{r * .72} {-r * .28}Z'


def tuft(x, y, r):
    return f'M{x - r * 1.6} {y}L{x - r * 1.9} {y - r * 1.6}L{x - r * .7} {y - r * .6}L{x} {y - r * 2.4}L{x + r * .7} {y - r * .6}L{x + r * 1.9} {y - r * 1.6}L{x + r * 1.6} {y}Z'


def flat(x, y, r):
    return f'M{x - r * 1.8} {y}a{r * 1.8} {r * .7} 0 1 0 {r * 3.6} 0a{r * 1.8} {r * .7} 0 1 0 {-r * 3.6} 0Z'


def ripple(x, y, r):
    return f'<path fill="none" stroke="#000" stroke-linecap="round" stroke-width="{r * .5}" d="M{x - r * 5} {y}q{r * 2.5} {-r * 1.4} {r * 5} 0t{r * 5} 0"/>'


class Land(Scene):
    """Whatever is laid here repeats along x."""

    def __init__(self):
        super().__init__(0, 0, WIDE, HIGH, tile='x', px=1)

    def draw(self, *bodies):
        each = ''.join(b if b.startswith('<') else path(b) for b in bodies)
        return super().draw(''.join(f'<g transform="translate({k * WIDE} 0)">{each}</g>' for k in (-1, 0, 1)))

    def sky(self, colour, *points):
        """A strip that hangs from the top."""
        return self.across(colour, points, -60)

    def hill(self, colour, *points, stands=(), kind=pine, paper=None, lift=1.):
        """A sheet up from the ground. What `stands` on it, as x and height, is cut from the same paper or another one."""
        for x, h in stands:
            self.lay(kind(x, crest(points, x) + 3, h), paper or colour, .5 * lift, .6)
        return self.across(colour, points, HIGH + 60, lift)

    def across(self, colour, points, far, lift=1.):
        line = curve([(x + k * WIDE, y) for k in (-1, 0, 1) for x, y in points])
        self.sheet(Scene.draw(self, path(f'{line}V{far}H{-WIDE}Z')), colour, lift=lift, edge=.8, shade=.04, grain_=0)
        return self

    def strew(self, colour, mark, much=.5, n=34):
        """Small marks on the ground, larger the nearer they are."""
        r = np.random.RandomState(n)
        places = ((r.uniform(0, WIDE), r.uniform(430, HIGH - 20)) for _ in range(n))
        return self.dots(colour, much, *(mark(x, y, 3 + (y - 430) / 50) for x, y in places))

    def dots(self, colour, much, *shapes):
        self.tint(self.draw(*shapes) * self.a, colour, much)
        return self


def hills(y, rise, n, turn=0.):
    """A gentle line of n waves."""
    step = WIDE / n
    return [(i * step + step * .22 * np.sin(i * 2.4 + turn), y + rise * (np.sin(i * 2.1 + turn) if i % 2 else -1)) for i in range(n)]


def night(s):
    """A valley that sleeps; here and there somebody is still up."""
    s.sky('3A3864', (60, 190), (300, 120), (560, 86), (820, 130))
    s.sky('2E2C54', (120, 122), (420, 52), (700, 40), (930, 96))
    s.dots('FFE9B0', .9, *(star(x, y, r) for x, y, r in ((70, 60, 9), (210, 96, 6), (330, 34, 7), (452, 60, 5), (640, 22, 8),
        (742, 74, 6), (880, 50, 9), (980, 110, 5))))
    far = [(0, 330), (130, 262), (270, 330), (420, 286), (560, 338), (700, 270), (860, 322)]
    s.hill('4B4A78', *far)
    mid = [(0, 372), (190, 346), (420, 378), (650, 350), (860, 376)]
    houses = ((214, 26), (246, 34), (282, 24), (660, 30), (694, 24), (905, 26))
    for x, h in houses:
        y = crest(mid, x) + 6
        s.lay(f'M{x - h * .5} {y}V{y - h * .6}L{x} {y - h * 1.1}L{x + h * .5} {y - h * .6}V{y}Z', '37355F', .5)
        s.dots('FFCF74', 1, f'M{x - 4} {y - h * .5}h8v8h-8Z')
    s.hill('3D4C72', *mid)
    s.hill('38616A', *hills(418, 12, 5), stands=((30, 74), (76, 56), (150, 44), (560, 50), (604, 78), (800, 60), (962, 48)))
    s.hill('457A68', *hills(556, 14, 4, 1))
    s.strew('2F5F58', tuft)


def autumn(s):
    """Hills when the leaves turn."""
    s.sky('F0C894', (40, 232), (300, 148), (560, 96), (800, 120))
    s.sky('E5A477', (140, 160), (420, 74), (700, 50), (930, 120))
    s.sky('C97B62', (100, 90), (400, 22), (720, 8), (940, 56))
    s.hill('D9B183', (0, 300), (150, 226), (330, 306), (520, 270), (690, 236), (860, 302))
    s.hill('C58A55', *hills(334, 16, 5, 2), stands=((60, 50), (104, 64), (150, 46), (420, 52), (466, 40), (760, 66), (806, 48), (940, 52)),
        kind=tree, paper='B5573A')
    s.hill('D2A04E', *hills(392, 13, 5), stands=((20, 84), (250, 70), (300, 92), (640, 74), (905, 96)), kind=tree, paper='D9772F')
    s.hill('BC8A45', *hills(548, 14, 4, 1))
    s.strew('B5573A', flat, .75, 40)
    s.strew('8F6632', tuft, .5, 22)


def snow(s):
    """A pass below white peaks."""
    s.sky('C3DAE2', (80, 222), (320, 132), (560, 84), (840, 138))
    s.sky('98BFD1', (140, 148), (420, 62), (700, 44), (930, 110))
    s.sky('6F9DB9', (100, 84), (400, 22), (720, 8), (940, 50))
    peaks = [(0, 322), (112, 190), (196, 262), (300, 168), (420, 304), (520, 262), (604, 306), (742, 176), (832, 250), (910, 206), (1024, 322)]
    outline = 'M' + 'L'.join(f'{x} {y}' for x, y in peaks) + 'V700H0Z'
    s.lay(outline, '8DABC2')
    for x, y in ((112, 190), (300, 168), (742, 176), (910, 206)):
        s.lay(f'M{x} {y}l{30} {40}l-14 -4l-10 16l-10 -14l-12 12l-16 -10Z', 'F6F8F4', .4, .5)
    s.hill('BCD2DC', *hills(352, 16, 5, 2), stands=((40, 50), (78, 66), (120, 46), (470, 48), (512, 62), (820, 56), (862, 42)), paper='5F8795')
    s.hill('E2EAEA', *hills(400, 13, 5), stands=((210, 80), (262, 60), (660, 88), (716, 62), (985, 76)), paper='3F6C78')
    s.hill('F5F3EC', *hills(552, 14, 4, 1))
    s.strew('C3D5DC', flat, .7, 26)


def waves(y, r, turn):
    return f'M{-2 * r - turn} {y}' + f'q{r / 2} {-r * .62} {r} 0' * int(WIDE / r + 6) + f'V{HIGH + 60}H{-2 * r - turn}Z'


def coast(s):
    """A bay, with the sails of those who are out fishing."""
    s.sky('CFE0CC', (60, 214), (300, 138), (560, 92), (820, 140))
    s.sky('9CCBC8', (120, 140), (420, 62), (700, 46), (930, 104))
    s.sky('69A9B4', (100, 78), (400, 22), (720, 8), (940, 44))
    s.lay('M90 344C130 300 190 276 230 300C262 318 300 330 330 344Z', '8FB79A')
    s.lay('M206 300V250h22V302Z', 'F4E6C8', .5).lay('M202 250L217 232L232 250Z', 'C4452F', .4).dots('C4452F', 1, 'M206 268h22v12h-22Z')
    for y, r, colour, turn in ((340, 32, '5FA6AE', 0), (368, 32, '4A93A3', 16)):
        s.sheet(Scene.draw(s, path(waves(y, r, turn))), colour, lift=.8, edge=1, shade=.04, grain_=0)
        if colour == '5FA6AE':
            for x, h in ((430, 54), (700, 72), (890, 44)):
                s.lay(f'M{x} {350 - h}L{x + h * .56} {346}H{x}Z', 'FBF1DA', .6).lay(f'M{x - 5} {354 - h}V346H{x - 5 - h * .3}Z', 'EFC067', .5)
                s.lay(f'M{x - h * .4} 350H{x + h * .62}L{x + h * .42} 368H{x - h * .24}Z', 'A84A34', .5)
    s.sheet(Scene.draw(s, path(waves(398, 32, 4))), '3B8092', lift=.8, edge=1, shade=.04, grain_=0)
    s.hill('EBD3A0', *hills(438, 10, 4))
    s.hill('DDBE85', *hills(560, 14, 4, 1))
    s.strew('FBF1DA', flat, .7, 24)
    s.strew('8FA267', tuft, .8, 14)


def desert(s):
    """Red rocks behind the dunes."""
    s.sky('F7D9A8', (60, 210), (300, 130), (560, 88), (820, 140))
    s.sky('F0B98B', (120, 136), (420, 58), (700, 42), (930, 100))
    s.sky('DD8F72', (100, 74), (400, 22), (720, 8), (940, 42))
    for x, y, w, colour in ((150, 232, 150, 'D98C68'), (640, 252, 210, 'D98C68'), (330, 266, 110, 'C9704F'), (890, 220, 120, 'C9704F')):
        s.lay(f'M{x - w * .62} 420L{x - w * .5} {y + 30}H{x - w * .42}L{x - w * .38} {y}H{x + w * .36}L{x + w * .42} {y + 42}H{x + w * .5}L{x + w * .64} 420Z', colour)
        s.dots('A85439', .35, f'M{x - w * .52} {y + 52}H{x + w * .52}v7H{x - w * .52}Z', f'M{x - w * .55} {y + 84}H{x + w * .56}v5H{x - w * .55}Z')
    s.hill('E8B36C', *hills(360, 20, 4, 2))
    s.hill('EFC583', *hills(408, 13, 5), stands=((80, 78), (372, 58), (700, 84), (950, 54)), kind=cactus, paper='5F8F62')
    s.hill('DFAE68', *hills(552, 14, 4, 1))
    s.strew('B9854A', ripple, .45, 26)


def blossom(s):
    """Orchards in spring."""
    s.sky('F6D8CC', (40, 226), (300, 146), (560, 96), (800, 126))
    s.sky('EDBCC0', (140, 154), (420, 74), (700, 52), (930, 118))
    s.sky('CE94AE', (100, 88), (400, 22), (720, 8), (940, 54))
    s.hill('C3B7CF', (0, 306), (160, 232), (330, 300), (540, 280), (700, 226), (870, 300))
    s.hill('AFC9A6', *hills(338, 16, 5, 2), stands=((40, 52), (84, 66), (130, 48), (430, 48), (474, 62), (790, 66), (836, 50), (960, 46)),
        kind=tree, paper='E08FA2')
    s.hill('BBD19A', *hills(396, 13, 5), stands=((230, 84), (286, 66), (650, 90), (702, 64), (985, 78)), kind=tree, paper='F0AFB8')
    s.hill('A3C083', *hills(552, 14, 4, 1))
    s.strew('F3BCC4', flat, .8, 44)
    s.strew('82A468', tuft, .6, 22)


def dusk(s):
    """The last light over the camps."""
    s.sky('B5677A', (60, 216), (300, 136), (560, 92), (820, 144))
    s.sky('7F4F78', (120, 142), (420, 62), (700, 46), (930, 106))
    s.sky('513D69', (100, 80), (400, 22), (720, 8), (940, 46))
    s.hill('A55E6E', (0, 322), (110, 248), (220, 306), (350, 230), (480, 318), (620, 270), (760, 322), (880, 238))
    s.hill('764C6C', *hills(348, 18, 5, 2), stands=((60, 44), (98, 58), (480, 50), (520, 40), (850, 56), (890, 42)))
    s.hill('7D6A5C', *hills(402, 13, 5))
    s.dots('FFD27E', .9, *(circle(x, y, 3.5) for x, y in ((150, 372), (170, 380), (600, 376), (760, 366), (778, 374))))
    s.hill('695A55', *hills(552, 14, 4, 1))
    s.strew('4F4347', tuft, .6)


def rocks(s):
    """Where one digs: layers of stone, and what glitters in them."""
    s.sky('DCCDB2', (60, 206), (300, 126), (560, 84), (820, 136))
    s.sky('B7B0A8', (120, 134), (420, 58), (700, 42), (930, 98))
    s.sky('878BA0', (100, 74), (400, 22), (720, 8), (940, 42))
    crag = lambda shift, y, h: 'M' + 'L'.join(f'{(x + shift)} {y - h * d}' for x, d in ((-90, -.7), (40, .55), (84, .45), (150, 1), (206, .86), (262, .4),
        (330, .62), (384, .5), (500, -.7))) + 'Z'
    s.lay(crag(20, 330, 132), '9A93A6').lay(crag(540, 330, 150), '9A93A6')
    s.lay(crag(-190, 372, 104), '80718A').lay(crag(250, 376, 112), '80718A').lay(crag(690, 372, 92), '80718A')
    for x, y, c in ((96, 394, '7FC4C9'), (440, 382, 'E9B85A'), (520, 388, 'B98BD6'), (830, 381, '7FC4C9'), (960, 382, 'E9B85A')):
        s.lay(f'M{x - 12} {y + 10}L{x - 5} {y - 14}L{x + 3} {y - 4}L{x + 9} {y - 20}L{x + 16} {y + 10}Z', c, .4, 1)
    s.hill('A98D74', *hills(402, 13, 5))
    s.hill('93775F', *hills(552, 14, 4, 1))
    s.strew('6F5849', flat, .5, 40)


def clouds(s):
    """High above everything."""
    bank = lambda y, r, turn, colour: s.sheet(Scene.draw(s, path('M-300 700' + f'V{y}' + ''.join(
        f'a{r * a} {r * a * .8} 0 0 1 {2 * r * a} 0' for _ in range(4) for a in (.9, 1.3, .7, 1.1)) + 'V700Z',
        more=f'transform="translate({turn} 0)"')), colour, lift=1, edge=.9, shade=.04, grain_=0)
    s.sky('BFE0E4', (60, 214), (300, 134), (560, 90), (820, 142))
    s.sky('8CC3D6', (120, 140), (420, 62), (700, 46), (930, 104))
    s.sky('5C9CC0', (100, 78), (400, 22), (720, 8), (940, 44))
    bank(330, 64, -20, 'BFD6E2')
    bank(382, 64, -96, 'DDE9EA')
    bank(438, 64, 30, 'FBF5E6')
    bank(566, 64, -60, 'EFE4D0')


def hall(s):
    """Indoors: a wall with lit windows above a wooden floor."""
    s.lay('M-90 -90H1200V720H-90Z', '5B4164', 0, 0)
    s.dots('654A6E', 1, *(f'M{x} {y}l13 26l-13 26l-13 -26Z' for x in range(0, WIDE, 64) for y in range(-20, 330, 104)),
        *(f'M{x + 32} {y + 52}l13 26l-13 26l-13 -26Z' for x in range(0, WIDE, 64) for y in range(-20, 330, 104)))
    for x in (0, 256, 512, 768):
        s.lay(f'M{x - 62} 356V176a62 62 0 0 1 124 0V356Z', '8A5A40').lay(f'M{x - 50} 346V178a50 50 0 0 1 100 0V346Z', 'F3C070', .6)
        s.lay(circle(x, 252, 42), 'FADB9A', .3, .4)
        s.dots('8A5A40', 1, f'M{x - 3} 116h6V348h-6Z', f'M{x - 52} 232h104v6h-104Z')
        s.lay(f'M{x - 72} 352H{x + 72}V368H{x - 72}Z', 'A46C4A', .7)
    s.lay('M-90 388H1200V420H-90Z', '6E4636').lay('M-90 386H1200V396H-90Z', 'A46C4A', .6)
    s.lay('M-90 410H1200V720H-90Z', 'A87550')
    s.dots('8A5A40', .8, *(f'M-90 {y}H1200v3H-90Z' for y in (444, 488, 544, 610)))


GROUND = {'autumn': 368, 'snow': 400, 'coast': 450, 'clouds': 436, 'rocks': 414, 'hall': 414}  # where it begins, if what lies behind carries nothing

LANDS = {  # picture: layout, what draws it, the colour behind it; rings of what shines, and how high that is
    'night': ('NightValley', night, '57507F', ((150, '6E648F'), (104, '8D7F9C'), (66, 'F6E7BF')), 210),
    'autumn': ('AutumnHills', autumn, 'FBE3B4', ((210, 'FCE9C4'), (140, 'FEF1D6')), 214),
    'snow': ('SnowyPass', snow, 'E9EFE9', ((200, 'F4F4E8'), (120, 'FEFAEC')), 170),
    'coast': ('Coast', coast, 'FBEBC6', ((190, 'FDF0D2'), (124, 'FFF7E2')), 250),
    'desert': ('Desert', desert, 'FCEBC4', ((170, 'FDE6B0'), (110, 'FFF3D0')), 190),
    'blossom': ('Orchard', blossom, 'FDEEDD', ((200, 'FEF4E4'), (130, 'FFFAF0')), 220),
    'dusk': ('Nightfall', dusk, 'E89A6E', ((210, 'F0AE70'), (150, 'F6C67C'), (92, 'FDE2A0')), 300),
    'rocks': ('Quarry', rocks, 'F0E4CA', ((180, 'F6ECD4'), (112, 'FCF5E2')), 190),
    'clouds': ('AboveTheClouds', clouds, 'E6F0E6', ((190, 'F4F5E4'), (120, 'FFFBEA')), 230),
    'hall': ('GreatHall', hall, '5B4164', (), 0),
}

ASIDE = {'hall': 128}  # so that no window stands behind the head of a figure in the middle


def write_layout(picture, layout, colours, sun, note):
    behind, above, below = colours
    plain = lambda name, colour, **place: {'piece': 'Picture', 'name': name, 'sprite': 'ui/plain', 'color': colour, **place}
    rows = [plain('light', behind, width=5 * WIDE, height=2000, pos=[0, 0])]
    if sun:
        rows.append({'piece': 'Picture', 'name': 'sun', 'sprite': f'landscapes/{picture}/sun', 'pos': [0, 360 - sun]})
    rows += [plain('above', above, width=5 * WIDE, height=1000, pos=[0, 859]), plain('below', below, width=5 * WIDE, height=1000, pos=[0, 360 - HIGH - 499]),
             {'piece': 'Scenery', 'name': 'sheets', 'sprite2D': f'landscapes/{picture}/sheets', 'width': 5 * WIDE, 'height': HIGH, 'pos': [ASIDE.get(picture, 0), 360 - HIGH / 2]}]
    if picture in GROUND:
        rows.append({'name': 'ground', 'pos': [0, 360 - GROUND[picture]]})
    with open(os.path.join(CONTENT, 'panels', 'landscapes', layout + '.json'), 'w', encoding='utf8') as f:
        f.write('{"note": %s, "name": "scenery", "components": [{"type": "UIWidget", "left": 0, "right": 0, "bottom": 0, "top": 0}], "children": [\n  %s]}\n'
                % (json.dumps(note), ',\n  '.join(map(json.dumps, rows))))


def land(save, picture):
    layout, draw, behind, rings, high = LANDS[picture]
    s = Land()
    draw(s)
    above, below = (''.join(f'{int(c * 255 + .5):02X}' for c in s.rgb[row].mean(0)) for row in (0, -1))  # where the tile ends
    s.done(save, 'sheets', folder=f'landscapes/{picture}/')
    if rings:
        r = rings[0][0] + 14
        sun = Scene(-r, -r, 2 * r, 2 * r, px=1)
        for radius, colour in rings:
            sun.lay(circle(0, 0, radius), colour, .45, .5)
        sun.done(save, 'sun', folder=f'landscapes/{picture}/')
    write_layout(picture, layout, (behind, above, below), high, draw.__doc__)


ALL = tuple((lambda save, picture=picture: land(save, picture)) for picture in LANDS)
