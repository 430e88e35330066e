"""The colours and finishes of all props."""
from typing import NamedTuple


class Finish(NamedTuple):
    """Becomes a material. The game adds one whose name starts with 'Glow' to the picture."""
    name: str
    metal: float
    rough: float
    alpha: float = 1.0
    unlit: bool = False


class Paint(NamedTuple):
    colour: str
    finish: Finish


PLASTIC = Finish('plastic', 0, .32)
MATT = Finish('matt', 0, .85)
METAL = Finish('metal', .8, .25)
LIQUID = Finish('liquid', 0, .05, .88)
PRINTED = Finish('printed', 0, 1)          # shows the prop's own picture
LAMP = Finish('lamp', 0, 1, unlit=True)
GLOW = Finish('Glow', 0, 1, unlit=True)

YELLOW, ORANGE, RED = Paint('#FFC425', PLASTIC), Paint('#FF7A1E', PLASTIC), Paint('#E5382C', PLASTIC)
BLUE, NAVY, TEAL = Paint('#2287F0', PLASTIC), Paint('#1B3868', PLASTIC), Paint('#12B3B0', PLASTIC)
PINK, WHITE, BLACK = Paint('#FF6F9C', PLASTIC), Paint('#F4F7FA', PLASTIC), Paint('#2B313B', PLASTIC)
RUBBER, SLATE, HOLE = Paint('#2A2E36', MATT), Paint('#566173', MATT), Paint('#101318', MATT)
STEEL, IRON = Paint('#C9D3DE', METAL), Paint('#77828F', METAL)
BRASS, COPPER, GOLD = Paint('#E0B04C', METAL), Paint('#E88E52', METAL), Paint('#FFC531', METAL)
