"""Pictures, and the shapes that are painted on them. The corner of the first pixel is (0, 0)."""
import itertools
import math
import struct


class Picture:
    """Pixels with straight alpha; the shapes painted on them tell a point's distance to their edge."""

    def __init__(self, width, height, empty=(0, 0, 0)):
        self.width, self.height = width, height
        self.pixels = [(*empty, 0)] * (width * height)
        self.empty, self.coats = empty, []

    def doubled(self):
        """Painted anew at twice the size. The coats must be of plain colours."""
        picture = Picture(2 * self.width, 2 * self.height, self.empty)
        for shape, colour, opacity in self.coats:
            picture.paint(lambda x, y, shape=shape: 2 * shape(x / 2, y / 2), colour, opacity)
        return picture

    def paint(self, shape, colour, opacity=1):
        self.coats.append((shape, colour, opacity))
        for i, below in enumerate(self.pixels):
            x, y = i % self.width + 0.5, i // self.width + 0.5
            alpha = min(max(0.5 - shape(x, y), 0), 1) * opacity
            if alpha > 0:
                above = colour(x, y) if callable(colour) else colour
                rest = below[3] * (1 - alpha)
                total = alpha + rest
                mixed = [(a * alpha + b * rest) / total for a, b in zip(above, below)]
                self.pixels[i] = (*mixed, total)

    def colour_at(self, i):
        """An empty pixel takes the colour of the shapes beside it: stretching blends it into their edges."""
        if self.pixels[i][3] > 0:
            return self.pixels[i][:3]
        x, y = i % self.width, i // self.width
        near = [self.pixels[row * self.width + column]
                for row in range(max(y - 1, 0), min(y + 2, self.height))
                for column in range(max(x - 1, 0), min(x + 2, self.width))]
        total = sum(pixel[3] for pixel in near)
        if total == 0:
            return self.pixels[i][:3]
        return [sum(pixel[channel] * pixel[3] for pixel in near) / total for channel in range(3)]

    def to_tga(self, footer=False, packed=False):
        """32 bits for each pixel, from the top down."""
        header = struct.pack("<3B5x4H2B", 0, 0, 10 if packed else 2, 0, 0, self.width, self.height, 32, 0x28)
        colours = (self.colour_at(i) for i in range(len(self.pixels)))
        pixels = bytes(round(value) for (r, g, b), (*_, a) in zip(colours, self.pixels)
                       for value in (b, g, r, a * 255))
        if packed:
            pitch = 4 * self.width
            pixels = b"".join(pack_row(pixels[start:start + pitch]) for start in range(0, len(pixels), pitch))
        return header + pixels + (bytes(8) + b"TRUEVISION-XFILE.\0" if footer else b"")


def pack_row(row):
    """Each run of equal pixels as one packet, which holds up to 128."""
    assert len(row) <= 4 * 128
    runs = itertools.groupby(row[start:start + 4] for start in range(0, len(row), 4))
    return b"".join(bytes([127 + len(list(run))]) + pixel for pixel, run in runs)


def disc(x0, y0, radius):
    return lambda x, y: math.hypot(x - x0, y - y0) - radius


def rounded_box(left, top, right, bottom, radius):
    def distance(x, y):
        dx = abs(x - (left + right) / 2) - (right - left) / 2 + radius
        dy = abs(y - (top + bottom) / 2) - (bottom - top) / 2 + radius
        return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius
    return distance


def stroke(points, width):
    def to_line(x, y, a, b):
        dx, dy = b[0] - a[0], b[1] - a[1]
        along = ((x - a[0]) * dx + (y - a[1]) * dy) / (dx * dx + dy * dy)
        along = min(max(along, 0), 1)
        return math.hypot(x - a[0] - along * dx, y - a[1] - along * dy)
    return lambda x, y: min(to_line(x, y, a, b) for a, b in zip(points, points[1:])) - width / 2


def polygon(points):
    """Filled; the last point is joined to the first."""
    closed = [*points, points[0]]
    edge = stroke(closed, 0)

    def distance(x, y):
        crossings = sum((ay > y) != (by > y) and x < ax + (y - ay) * (bx - ax) / (by - ay)
                        for (ax, ay), (bx, by) in zip(closed, closed[1:]))
        return -edge(x, y) if crossings % 2 else edge(x, y)
    return distance


def union(*shapes):
    return lambda x, y: min(shape(x, y) for shape in shapes)


def without(shape, hole):
    return lambda x, y: max(shape(x, y), -hole(x, y))


def grown(shape, amount):
    return lambda x, y: shape(x, y) - amount


def outline(shape, width):
    """A line along the shape's edge, half inside and half outside."""
    return lambda x, y: abs(shape(x, y)) - width / 2


def pairs(*coordinates):
    return list(zip(coordinates[::2], coordinates[1::2]))


def arc(x0, y0, radius, start, end):
    """Points on a circle. Angles are degrees, clockwise from the right."""
    steps = math.ceil(abs(end - start) / 15)
    angles = (math.radians(start + (end - start) * i / steps) for i in range(steps + 1))
    return [(x0 + radius * math.cos(angle), y0 + radius * math.sin(angle)) for angle in angles]


def turned(shape, degrees, x0, y0):
    """Clockwise around a point."""
    cos, sin = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return lambda x, y: shape(x0 + (x - x0) * cos + (y - y0) * sin, y0 - (x - x0) * sin + (y - y0) * cos)
