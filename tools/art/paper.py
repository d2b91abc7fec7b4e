"""Paper: masks from vector shapes, and sheets of paper laid on each other.

A mask is a float array (0..1). `Paper.sheet(mask, colour)` lays one sheet:
shadow on what lies below, flat colour with a little grain, a light upper
left edge and a dark far edge. Everything in art/ is made of such sheets."""
import ctypes as C
import json
import os

import numpy as np
from PIL import Image
from scipy import ndimage as nd

HERE = os.path.dirname(os.path.abspath(__file__))
CONTENT = os.path.join(HERE, '..', '..', 'content')
with open(os.path.join(HERE, 'icons.json'), encoding='utf8') as f:
    ICONS = json.load(f)['icons']

# ------------------------------------------------------------ vector to mask
_rsvg, _cairo, _gobj = (C.CDLL(n) for n in ('librsvg-2.so.2', 'libcairo.so.2', 'libgobject-2.0.so.0'))
_ptr = C.c_void_p


class _Box(C.Structure):
    _fields_ = [(n, C.c_double) for n in 'xywh']


for _f in (_rsvg.rsvg_handle_new_from_data, _cairo.cairo_image_surface_create_for_data, _cairo.cairo_create):
    _f.restype = _ptr


def mask(body, w, h, view):
    """Draw an SVG fragment; `view` = (x, y, width, height) that the w x h pixels show."""
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}" preserveAspectRatio="none" '
           f'viewBox="{" ".join(map(str, view))}">{body}</svg>').encode()
    stride = -(-w // 4) * 4
    buf = np.zeros((h, stride), np.uint8)
    surface = _ptr(_cairo.cairo_image_surface_create_for_data(_ptr(buf.ctypes.data), 2, w, h, stride))  # 2 = alpha only
    cr = _ptr(_cairo.cairo_create(surface))
    handle = _ptr(_rsvg.rsvg_handle_new_from_data(svg, C.c_size_t(len(svg)), None))
    if not handle or not _rsvg.rsvg_handle_render_document(handle, cr, C.byref(_Box(0, 0, w, h)), None):
        raise ValueError('cannot draw ' + body[:200])
    _cairo.cairo_surface_flush(surface)
    _cairo.cairo_destroy(cr)
    _cairo.cairo_surface_destroy(surface)
    _gobj.g_object_unref(handle)
    return buf[:, :w].astype(np.float32) / 255


def path(d, stroke=0, more=''):
    """A filled path (holes by even-odd) or a line of a given width."""
    if stroke:
        return f'<path fill="none" stroke="#000" stroke-linecap="round" stroke-linejoin="round" stroke-width="{stroke}" {more} d="{d}"/>'
    return f'<path fill-rule="evenodd" {more} d="{d}"/>'


def circle(x, y, r):
    return f'M{x - r} {y}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0Z'


class Icon:
    """An icon put on a canvas: centre and size in pixels, turn in degrees. `m` is its mask."""

    def __init__(self, name, w, h, cx, cy, size, turn=0, flip=False):
        self.body = ICONS[name]
        zoom = size / 512
        self.place = f'translate({cx:.2f} {cy:.2f}) rotate({turn}) scale({-zoom if flip else zoom:.5f} {zoom:.5f}) translate(-256 -256)'
        self.m = mask(f'<g transform="{self.place}">{self.body}</g>', w, h, (0, 0, w, h))
        angle = np.deg2rad(turn)
        self.back = np.array([[np.cos(angle), np.sin(angle)], [-np.sin(angle), np.cos(angle)]]) / zoom   # canvas -> icon units
        if flip:
            self.back[0] *= -1
        self.c = cx, cy

    def pieces(self, least=60):
        """The connected pieces, largest first (equal ones: left first), each as a mask."""
        small = mask(self.body, 512, 512, (0, 0, 512, 512)) > .35
        labels, count = nd.label(small)
        size = nd.sum(small, labels, range(1, count + 1))
        x = [c[1] for c in nd.center_of_mass(small, labels, range(1, count + 1))]
        order = sorted(range(count), key=lambda i: (-round(np.log(max(size[i], 1)) * 25), x[i]))
        near = nd.distance_transform_edt(labels == 0, return_distances=False, return_indices=True)
        full = labels[near[0], near[1]]
        ys, xs = np.nonzero(self.m)
        u, v = self.back @ np.array([xs + .5 - self.c[0], ys + .5 - self.c[1]]) + 256
        which = full[np.clip(v, 0, 511).astype(int), np.clip(u, 0, 511).astype(int)]
        out = []
        for i in order:
            if size[i] >= least:
                piece, belongs = np.zeros_like(self.m), which == i + 1
                piece[ys[belongs], xs[belongs]] = self.m[ys[belongs], xs[belongs]]
                out.append(piece)
        return out


# ------------------------------------------------------------ mask arithmetic
def box(shape, pad=0):
    """The part of the canvas that a mask covers, as two slices."""
    ys = np.flatnonzero(shape.sum(1))
    xs = np.flatnonzero(shape[ys[0]:ys[-1] + 1].sum(0)) if len(ys) else ys
    if not len(ys):
        return slice(0, 1), slice(0, 1)
    margin = int(np.ceil(pad))
    return (slice(max(ys[0] - margin, 0), min(ys[-1] + margin + 1, shape.shape[0])),
            slice(max(xs[0] - margin, 0), min(xs[-1] + margin + 1, shape.shape[1])))


def blur(shape, radius):
    return nd.gaussian_filter(shape, radius, mode='nearest', truncate=3) if radius > .05 else shape


def shift(shape, dx, dy):
    """Move by parts of a pixel; the edge is repeated."""
    for axis, way in ((1, dx), (0, dy)):
        whole, part = int(np.floor(way)), way - np.floor(way)
        size = shape.shape[axis]
        at = np.arange(size)
        near, far = np.clip(at - whole, 0, size - 1), np.clip(at - whole - 1, 0, size - 1)
        shape = shape.take(near, axis) * (1 - part) + shape.take(far, axis) * part
    return shape.astype(np.float32)


def grow(shape, radius):
    """Round growth by r pixels with a soft edge."""
    window = box(shape, radius + 2)
    out = np.zeros_like(shape)
    if shape[window].max() >= .5:
        out[window] = np.clip(radius + .5 - nd.distance_transform_edt(shape[window] < .5), 0, 1)
    return out


def shrink(shape, radius):
    window = box(shape, 2)
    out = np.zeros_like(shape)
    out[window] = np.clip(nd.distance_transform_edt(np.pad(shape[window], 1) > .5)[1:-1, 1:-1] - radius + .5, 0, 1)
    return out


def filled(shape, close, holes=None):
    """The silhouette: gaps closed, holes filled (all, or up to an area in pixels)."""
    margin = int(close) + 3
    closed = shrink(grow(np.pad(shape, margin), close), close)[margin:-margin, margin:-margin]
    solid = closed > .5
    hole = nd.binary_fill_holes(solid) & ~solid
    if holes is not None and hole.any():
        labels, count = nd.label(hole)
        size = np.concatenate([[0], nd.sum(hole, labels, range(1, count + 1))])
        hole &= size[labels] <= holes
    return np.maximum(np.maximum(closed, shape), nd.grey_dilation(hole.astype(np.float32), 3))


# ------------------------------------------------------------ colour and grain
def rgb(colour):
    if isinstance(colour, str):
        colour = colour.lstrip('#')
        return np.array([int(colour[i:i + 2], 16) for i in (0, 2, 4)], np.float32) / 255
    return np.asarray(colour, np.float32)


def _grain(n=512, seed=1):
    """Paper: fine noise, soft mottling, short fibres; mean 0, deviation 1, tiles."""
    r = np.random.RandomState(seed)
    fine, soft = (nd.gaussian_filter(r.randn(n, n), s, mode='wrap') for s in (.7, 16))
    fibre = np.zeros((n, n))
    for _ in range(260):
        x, y = r.rand(2) * n
        a, bend, ink = r.rand() * np.pi, (r.rand() - .5) * .12, r.choice([-1, 1])
        for _ in range(r.randint(8, 26)):
            fibre[int(y) % n, int(x) % n] += ink
            x, y, a = x + np.cos(a), y + np.sin(a), a + bend
    fibre = nd.gaussian_filter(fibre, .6, mode='wrap')
    g = .8 * fine / fine.std() + .2 * soft / soft.std() + .32 * fibre / fibre.std()
    return (g / g.std()).astype(np.float32)


GRAIN = _grain()


def grain(window, number):
    """The grain under a window of the canvas, different for each sheet number n."""
    y, x = (np.arange(side.start, side.stop) for side in window)
    return GRAIN[np.ix_((y + number * 61) % 512, (x + number * 97) % 512)]


PATTERNS = {   # printed on cloth; drawn in a cell of 1 x 1
    'dots': '<circle cx=".25" cy=".25" r=".13"/><circle cx=".75" cy=".75" r=".13"/>',
    'stripes': '<path d="M0 0h.32v1h-.32z"/>',
    'check': '<path d="M0 0h.5v.5h.5v.5h-.5v-.5h-.5z"/>',
    'waves': ''.join(f'<path d="M{x - r} {y}a{r} {r} 0 0 1 {2 * r} 0" fill="none" stroke="#000" stroke-width=".07"/>'
                     for x, y in ((.5, .5), (0, 1), (1, 1)) for r in (.46, .26)),
    'diamond': '<path d="M.25 0l.2 .25l-.2 .25l-.2 -.25zM.75 .5l.2 .25l-.2 .25l-.2 -.25z"/>',
    'leaf': '<path d="M.05 .45q0 -.4 .4 -.4q0 .4 -.4 .4M.55 .95q0 -.4 .4 -.4q0 .4 -.4 .4"/>',
}


def pattern(name, w, h, cell):
    """A printed pattern as a mask; `cell` in pixels."""
    cell = int(round(cell))
    t = mask(PATTERNS[name], cell, cell, (0, 0, 1, 1))
    return np.tile(t, (h // cell + 1, w // cell + 1))[:h, :w]


# ------------------------------------------------------------ the stack of sheets
class Paper:
    """A stack of sheets on a canvas of `w` x `h` pixels. `k` = pixels per unit; it scales edges and shadows. `view` = the
    units shown. `rgb` and `a` are what the stack looks like, `n` is how many sheets it has."""

    def __init__(self, w, h, k=1., view=None):
        self.w, self.h, self.k, self.n = int(round(w)), int(round(h)), k, 0
        self.view, self.tile = view or (0, 0, w, h), False
        self.rgb = np.zeros((self.h, self.w, 3), np.float32)
        self.a = np.zeros((self.h, self.w), np.float32)

    def draw(self, *bodies):
        """Paths (or whole SVG fragments) as a mask in the units of the view."""
        return mask(''.join(b if b.startswith('<') else path(b) for b in bodies), self.w, self.h, self.view)

    def sheet(self, shape, colour, lift=1., edge=1., grain_=.022, shade=.07):
        """Lays a sheet of this shape, with its shadow on what is below. `shade` is how much the lamp at the upper left
        makes of it, `edge` how much of its cut edges shows."""
        scale, self.n = self.k, self.n + 1
        window = box(shape, 4 + (4 + 7.8) * scale * lift)
        shape, covered, below = shape[window], self.a[window], self.rgb[window]
        if lift:
            shadow = blur(shift(shape, 2.2 * scale * lift, 4 * scale * lift), 2.6 * scale * lift)
            below = below * (1 - shadow * .42 * (1 - shape))[..., None]
        y, x = (np.arange(side.start, side.stop, dtype=np.float32) for side in window)
        lamp = (.5 - (y[:, None] / self.h * .75 + (self.w / 2 if self.tile else x[None]) / self.w * .25)) * 2 * shade
        new = rgb(colour) * (1 + grain(window, self.n) * grain_ + lamp)[..., None]
        light = np.clip(shape - shift(shape, 1.1 * scale, 1.5 * scale), 0, 1) * .34 * edge
        dark = np.clip(shape - shift(shape, -1.0 * scale, -1.5 * scale), 0, 1) * .22 * edge
        new = np.clip((new + (1 - new) * light[..., None]) * (1 - dark)[..., None], 0, 1)
        both = shape + covered * (1 - shape)
        self.rgb[window] = (new * shape[..., None] + below * (covered * (1 - shape))[..., None]) / np.maximum(both, 1e-4)[..., None]
        self.a[window] = both
        return self

    def tint(self, shape, colour, much):
        """Print a colour on what is there."""
        window = box(shape)
        share = (shape[window] * much)[..., None]
        self.rgb[window] = self.rgb[window] * (1 - share) + rgb(colour) * share
        return self

    def rim(self, width, colour='#FBF1DA'):
        """The pale uncut margin behind everything."""
        margin = grow(filled(self.a, width * 1.2, holes=588 * self.k ** 2), width)
        card = Paper(self.w, self.h, self.k)
        card.n = 50
        card.sheet(margin, colour, lift=0, edge=.7)
        card.rgb *= (1 - blur(shift(self.a, 1.2 * self.k, 2 * self.k), 1.6 * self.k) * .28)[..., None]
        self.rgb = self.rgb * self.a[..., None] + card.rgb * (1 - self.a[..., None])
        self.a = np.maximum(margin, self.a)
        return self

    def under(self, shape, colour, alpha):
        """Something soft and flat (a baked shadow, a glow) below all sheets."""
        window = box(shape)
        added = shape[window] * alpha * (1 - self.a[window])
        both = self.a[window] + added
        mixed = self.rgb[window] * self.a[window][..., None] + rgb(colour) * added[..., None]
        self.rgb[window] = mixed / np.maximum(both, 1e-4)[..., None]
        self.a[window] = both
        return self

    def drop(self, dx=1.5, dy=3., soft=2., alpha=.4):
        """The baked soft shadow on whatever the piece will lie on; in pixels."""
        window, shadow = box(self.a, abs(dx) + abs(dy) + 3 * soft + 1), np.zeros_like(self.a)
        shadow[window] = blur(shift(self.a[window], dx, dy), soft)
        return self.under(shadow, '#1D1226', alpha)

    def image(self, down=1):
        """Straight-alpha image, smaller by a whole factor."""
        h, w = self.h // down, self.w // down
        out = np.zeros((h, w, 4), np.uint8)
        b = box(self.a)
        y, x = (slice(q.start // down, min(-(-q.stop // down), n)) for q, n in zip(b, (h, w)))
        b = slice(y.start * down, y.stop * down), slice(x.start * down, x.stop * down)
        q = np.dstack([self.rgb[b] * self.a[b][..., None], self.a[b]])
        q = sum(q[i::down, j::down] for i in range(down) for j in range(down)) / down ** 2
        q[..., :3] /= np.maximum(q[..., 3:], 1e-4)
        out[y, x] = np.clip(q, 0, 1) * 255 + .5
        return Image.fromarray(out, 'RGBA')
