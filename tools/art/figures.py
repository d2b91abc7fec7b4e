"""Heroes (puppets of four layers) and monsters (dark paper, light behind the cuts), as heroes.txt and monsters.txt
describe them: their heads explain the entries of `about`."""
import math

import numpy as np
from PIL import Image
from scipy import ndimage as nd

from paper import Icon, Paper, blur, box, circle, filled, grow, path, pattern, rgb, shift, shrink

W, H, PX = 720, 800, 1.5            # units of the canvas; drawn at 1.5, exported at 0.75
FOOT = (360, 765)
JOINT = {'body': FOOT, 'head': (360, 405), 'left': (298, 424), 'right': (422, 424)}
# The pale margins lie behind all painted layers, so that a moved arm draws no line over the body.
ORDER = [('body_rim', 'body'), ('head_rim', 'head'), ('left_rim', 'left'), ('right_rim', 'right'),
         ('body', 'body'), ('left', 'left'), ('right', 'right'), ('head', 'head')]
SHADOW = '#1D1226'

# Sheets of the four bodies, lowest first: path, letter of the paper. Middle axis at x = 0; a path that begins with
# 2 is drawn on both sides of it.
BODY = {
    'robe': [
        ('M-72 395 C-92 470 -128 640 -150 732 Q0 784 150 732 C128 640 92 470 72 395 Z', 'a'),
        ('M-26 395 L-44 755 Q0 761 44 755 L26 395 Z', 'b'),
        ('M-144 704 Q0 756 144 704 L150 732 Q0 784 -150 732 Z', 'c'),
        ('M-104 556 Q0 582 104 556 L110 586 Q0 612 -110 586 Z', 'd'),
        ('M-20 566 h40 v38 h-40 Z', 'g')],
    'plate': [
        ('M-96 560 L-140 728 Q0 780 140 728 L96 560 Z', 'a'),
        ('M-44 580 L-60 748 Q0 757 60 748 L44 580 Z', 'b'),
        ('M-84 400 C-104 450 -110 520 -98 590 Q0 622 98 590 C110 520 104 450 84 400 Z', 'c'),
        ('M0 440 L44 470 L28 545 L0 566 L-28 545 L-44 470 Z', 'g'),
        ('M-102 578 Q0 610 102 578 L106 608 Q0 640 -106 608 Z', 'd')],
    'coat': [
        ('M-70 398 C-84 480 -96 600 -104 745 Q0 770 104 745 C96 600 84 480 70 398 Z', 'b'),
        ('M-96 566 Q0 590 96 566 L98 594 Q0 618 -98 594 Z', 'd'),
        ('M-18 570 h36 v36 h-36 Z', 'g'),
        ('2M30 395 C60 470 62 640 52 770 Q104 762 156 730 C134 620 104 470 78 395 Z', 'a'),
        ('2M30 395 C52 440 58 490 56 540 L84 500 L104 470 C96 440 86 415 78 395 Z', 'c'),
        ('M-9 655a9 9 0 1 0 18 0a9 9 0 1 0 -18 0ZM-9 700a9 9 0 1 0 18 0a9 9 0 1 0 -18 0Z', 'g')],
    'dress': [
        ('M-66 395 C-74 450 -70 500 -60 560 C-90 620 -130 680 -156 728 Q-130 764 -104 744 Q-78 782 -50 758 Q-26 790 0 764 '
         'Q26 790 50 758 Q78 782 104 744 Q130 764 156 728 C130 680 90 620 60 560 C70 500 74 450 66 395 Z', 'a'),
        ('M-58 566 C-40 640 -20 690 0 720 C20 690 40 640 58 566 Q0 588 -58 566 Z', 'b'),
        ('M-64 540 Q0 564 64 540 L68 570 Q0 594 -68 570 Z', 'c'),
        ('M-46 395 L0 470 L46 395 Z', 'g')],
}
ARM = 'M58 410 C100 420 134 480 150 552 L100 580 C92 530 74 490 52 472 Z'
HAND = 'M99 578a25 25 0 1 0 50 0a25 25 0 1 0 -50 0Z'
PAD = 'M50 396 C96 392 128 424 132 470 C104 486 74 480 50 462 Z'
CAPE = 'M-70 390 C-130 470 -170 620 -188 716 Q-150 742 -120 726 Q0 770 120 726 Q150 742 188 716 C170 620 130 470 70 390 Z'


FACE = ('head', 'at', 'eyes', 'lips', 'face', 'hood', 'ink', 's', 'h', 'd')  # what makes a hero, whatever he wears


def read(name):
    """The lines of a list: (name, {key: value}); `paper` lines give the shared colours."""
    shared, out = {}, []
    for line in open(name, encoding='utf8'):
        word = line.split('#')[0].split()
        if word:
            more = dict(w.split('=', 1) for w in word[1:])
            if word[0] == 'paper':
                shared.update(more)
            elif 'wears' in more:
                lines = dict(out)
                out.append((word[0], {'costume': 1, **costume(lines[more.pop('hero')], lines[more.pop('wears')]), **more}))
            else:
                out.append((word[0], {**shared, **more}))
    return out


def costume(hero, other):
    """The hero with his own head and skin, and with body, colours and things of another one."""
    return {key: value for key, value in other.items() if key not in (*FACE, 'statue')} | {key: hero[key] for key in FACE if key in hero}


class Doll(Paper):
    def __init__(self, about):
        super().__init__(W * PX, H * PX, PX, (-W / 2, 0, W, H))
        self.about = about

    def part(self, outline, letter, lift=.7, side=1):
        body = path(outline.lstrip('2'))
        if outline[0] == '2':
            body += f'<g transform="scale(-1 1)">{body}</g>'
        shape = self.draw(f'<g transform="scale({side} 1)">{body}</g>')
        self.sheet(shape, self.about[letter], lift=lift)
        for printed in self.about.get('print', '').split('+'):
            printed = printed.split(':')
            if printed[0] == letter:
                self.tint(shape * pattern(printed[1], self.w, self.h, float(printed[3] if printed[3:] else 26) * PX), printed[2], .3)

    def icon(self, name, x, y, size, turn=0, flip=False):
        return Icon(name, self.w, self.h, (x + W / 2) * PX, y * PX, size * PX, turn, flip)

    def item(self, spec, side):
        """An icon held in the hand: dark under-sheet, then each piece in its paper."""
        what, *numbers = spec.split(',')
        numbers = [float(v) for v in numbers]
        if what.startswith('staff:'):
            _, name, cols = what.split(':')
            size, top, lean = numbers
            angle, long = math.radians(lean), 578 - top
            pole = self.draw(f'<rect x="{side * 124 - 7}" y="{top}" width="14" height="{745 - top}" rx="6" '
                          f'transform="rotate({lean} {side * 124} 578)"/>')
            icon = self.icon(name, side * 124 + long * math.sin(angle), 578 - long * math.cos(angle), size, lean)
            self.sheet(grow(np.maximum(pole, filled(icon.m, 7 * PX)), 4 * PX), self.about['k'])
            self.sheet(pole, self.about['d'], lift=.35)
        else:
            name, cols = what.split(':')
            size, x, y, turn, flip = (numbers + [0, 0])[:5]
            icon = self.icon(name, x, y, size, -turn, flip)
            solid = 'shield' in name  # nobody sees a hand or a hill through it
            self.sheet(grow(filled(icon.m, float(self.about.get('close', 7)) * PX, holes=None if solid else (26 * PX) ** 2), 3.5 * PX),
                       self.about[self.about.get('backing', 'k') if solid else 'k'])
        for number, piece in enumerate(icon.pieces()):
            self.sheet(piece, self.about[cols[min(number, len(cols) - 1)]], lift=.35)

    def arm(self, side, item):
        self.part(ARM, 'a', side=side)
        shield = item and 'shield' in item
        if shield:
            self.part(HAND, 's', .6, side)
        if item:
            self.item(item, side)
        if not shield:
            self.part(HAND, 's', .6, side)
        if 'shoulder' in self.about:
            self.part(PAD, 'c', side=side)

    def head(self, x, y, size):
        """The head icon; also used alone for portraits."""
        about, unit = self.about, min(size, 420) / 400 * self.k
        name, cols = about['head'].split(':')
        letter = lambda number: cols[min(number, len(cols) - 1)]
        pieces = Icon(name, self.w, self.h, (x - self.view[0]) * self.k, y * self.k, size * self.k).pieces()
        pieces = [(piece, about[letter(number)]) for number, piece in enumerate(pieces) if letter(number) != '-']
        under = filled(np.max([piece for piece, _ in pieces], 0), 15 * unit)
        cx, cy = (x - self.view[0]) * self.k, y * self.k
        yy, xx = np.mgrid[0:self.h, 0:self.w].astype(np.float32)
        u = size / 400 * self.k                # positions on the head: its icon is 400 units high
        oval = lambda dx, dy, rx, ry: np.clip((1 - ((xx - cx - dx * u) / (rx * u)) ** 2 - (
            (yy - cy - dy * u) / (ry * u)) ** 2) * min(rx, ry) * u / 2 + .5, 0, 1)
        if 'hood' in about:                     # an open hood: a dark oval closes the gap
            under = np.maximum(under, oval(0, float(about['hood']), 120, 165))
        self.sheet(grow(under, 4 * unit), about['k'], lift=1.3)
        if 'face' in about:
            c, *more = about['face'].split(',')
            self.sheet(oval(*map(float, more or (0, 20, 90, 110))), about.get(c, c), lift=0, edge=.5)
        for piece, colour in pieces:
            self.sheet(piece, colour, lift=.45 * unit / self.k)
        if 'lips' in about:                     # the lowest hole of the face
            hole = nd.binary_fill_holes(pieces[0][0] > .5) & ~(pieces[0][0] > .5)
            labels, more = nd.label(hole)
            holes = range(1, more + 1)
            low = max(holes, key=lambda number: nd.center_of_mass(labels == number)[0] if (labels == number).sum() > 40 * unit * unit else 0)
            self.sheet(shrink((labels == low).astype(np.float32), 1.2 * unit), about['lips'], lift=0, edge=.5)
        if 'ink' in about:
            at = f'translate({x} {y}) scale({size / 400})'
            self.sheet(self.draw(f'<g transform="{at}">{path(about["ink"], 4)}{path(about["ink"].split("z")[0] + "z")}</g>'), about['k'], lift=0, edge=0)
        if 'eyes' in about:
            given = about['eyes'].split(',')
            dx, dy, holes, c, mid = given + ['FFF4DC', 0][len(given) - 3:]
            for side in (-1, 1):
                self.sheet(oval(float(mid) + side * float(dx), float(dy), float(holes), float(holes)), c, lift=0, edge=0)


def over(*layers):
    """Flatten layers into a new sheet stack, lowest first."""
    out = Paper(layers[0].w, layers[0].h, layers[0].k)
    for layer in layers:
        window = box(layer.a)
        upper, lower = layer.a[window][..., None], out.a[window][..., None]
        both = upper + lower * (1 - upper)
        out.rgb[window] = (layer.rgb[window] * upper + out.rgb[window] * lower * (1 - upper)) / np.maximum(both, 1e-4)
        out.a[window] = both[..., 0]
    return out


def carved(figure):
    """The same out of one piece of ivory: light is light, and every colour a shade."""
    light = np.asarray(figure.convert('L'), np.float32)[..., None] / 255
    dark, pale = rgb('6A4A38'), rgb('FFF3D6')
    image = Image.fromarray(np.uint8((dark + (pale - dark) * light) * 255 + .5))
    image.putalpha(figure.getchannel('A'))
    return image


def hero(name, about, save):
    parts = {kind: Doll(about) for kind in ('body', 'left', 'right', 'head')}
    if 'cape' in about:
        parts['body'].part(CAPE, about['cape'], 1)
    for d, letter in BODY[about['body']]:
        parts['body'].part(d, letter)
    parts['left'].arm(-1, about.get('left'))
    parts['right'].arm(1, about.get('right'))
    x, y, size = (list(map(float, about.get('at', '0,245').split(','))) + [400])[:3]
    parts['head'].head(x, y, size)
    layers = dict(parts)
    for kind, doll in parts.items():
        rim = layers[kind + '_rim'] = Doll(about)
        rim.n = 50
        rim.sheet(grow(filled(doll.a, 7.8 * PX, holes=588 * PX ** 2), 6.5 * PX), '#FBF1DA', lift=0, edge=.7, grain_=0, shade=.03)
    ground = np.max([layers[kind + '_rim'].a for kind in parts], 0)
    for kind, doll in parts.items():              # each layer brings the shadow that it casts on the others
        lift = {'body': .45, 'head': 1.3}.get(kind, .7)
        doll.under(blur(shift(doll.a, 2.2 * PX * lift, 4 * PX * lift), 2.6 * PX * lift) * ground, SHADOW, .36)
        layers[kind + '_rim'].drop(5, 10, 7, .42)
    px = lambda doll: [doll[0] * .75, doll[1] * .75]
    figure = over(*(layers[kind] for kind, _ in ORDER)).image(2)
    save(f'heroes/{name}/figure', figure, pivot=px(FOOT), trim=True)
    if 'statue' in about:
        save(f'statues/{name}', carved(figure), pivot=px(FOOT), trim=True)
    for kind, part in ORDER:
        save(f'heroes/{name}/{kind}', layers[kind].image(2), pivot=px(JOINT[part]), trim=True)
    if 'costume' in about:                        # its icon is the whole figure
        return
    doll = Doll(about)
    Paper.__init__(doll, 720, 720, 720 / 440, (0, 0, 440, 440))
    doll.head(*((220 + x * .96, 220 + (y - 245) * .96, size * .96) if '-' in about['head'].split(':')[1] else (220, 220, 384)))
    save(f'portraits/{name}', doll.rim(7 * doll.k).drop(4, 7, 5, .4).image(2))


def monster(name, about, save):
    """The whole icon in one or two dark papers; the light shines through every cut."""
    boss = 'boss' in about
    size = 560 if boss else 300
    side, unit = size * 2, size * 2 / 512
    paper = Paper(side, side, unit * (.9 if boss else 1.25))
    icon = Icon(about['icon'], side, side, side / 2, side / 2, side * .86, 0, 'flip' in about)
    paper.sheet(grow(filled(icon.m, float(about.get('close', 12)) * unit, float(about['holes']) * side * side / 1000 if 'holes' in about else None), 3 * unit),
        about['light'], lift=0, grain_=.01, shade=-.05)
    papers = about['papers'].split(',')
    for number, piece in enumerate(icon.pieces()):
        paper.sheet(piece, papers[min(number, len(papers) - 1)], lift=.5)
    if 'eyes' in about:
        x, y, r, head = (float(v) * side * .86 / 400 for v in (about['eyes'] + ',0').split(',')[:4])
        for eye in (head - x, head + x):
            paper.sheet(paper.draw(circle(side / 2 + eye, side / 2 + y, r)), about['light'], lift=0, edge=0)
    if boss:
        paper.rim(4 * unit, about['light']).rim(5 * unit, '#4A2A3A')
    paper.rim((6 if boss else 9) * unit, '#F7E9CB')
    foot = box(paper.a)[0].stop / 2
    save(('bosses/' if boss else 'monsters/') + name, paper.drop(5, 10, 7, .42).image(
        2), pivot=[size / 2, foot - size * .05], trim=True)
