"""Names that all builder files share: stations and rails of the cage, parts of a car, colours."""
import numpy as np

STATIONS, RAILS = 11, 8  # stations nose to tail; rails: 0, 1 sill, 2, 3 flank, 4 belt, 5 roof edge, 6, 7 middle

# A triangle's tag is part * 100 + colour.
PARTS = ['body', 'hood', 'bumper', 'window', 'shelf', 'chrome', 'lights_front', 'lights_rear', 'inside',
         'plate_front', 'plate_rear', 'bumper_inside', 'bumper_bar', 'hood_lining', 'bay_deck', 'factory_wing',
         'factory_scoop', 'factory_splitter']
(BODY, HOOD, BUMPER, GLASS, SHELF, CHROME, LAMPS, TAILS, INSIDE, PLATE_F, PLATE_R, BEAM, BAR, LINING, DECK, WING, SCOOP,
 SPLITTER) = range(len(PARTS))
COLOURS = {
    'paint': (1, 1, 1), 'gap': (.03, .03, .035), 'glass': (.035, .06, .085), 'black': (.035, .037, .042),
    'grey': (.20, .21, .22), 'ivory': (.86, .83, .74), 'silver': (.55, .57, .60), 'wood': (.30, .14, .05),
    'chrome': (.80, .82, .85), 'lens': (.74, .80, .86), 'lampbox': (.12, .13, .15), 'red': (.50, .01, .013),
    'glow': (.95, .05, .035), 'amber': (1, .40, .03), 'clear': (.90, .88, .88), 'dark': (.012, .012, .014),
    'trim': (.06, .06, .065), 'seat': (.17, .15, .14), 'tan': (.42, .22, .10), 'plate': (.92, .93, .90),
    'ink': (.05, .10, .30), 'tyre': (.025, .025, .027), 'rim': (.72, .74, .77), 'rimdark': (.09, .09, .10),
    'gold': (.80, .55, .18), 'disc': (.30, .30, .31),
    'tread': (.052, .052, .056), 'cup': (.30, .30, .30), 'cloth': (.34, .31, .29),
    'deck': (.42, .42, .42), 'deck_edge': (.66, .66, .66), 'well': (.62, .62, .62), 'seal': (.016, .019, .025),
    'bolt': (.05, .05, .055), 'lid_frame': (.62, .62, .62), 'lid_fold': (.20, .20, .20), 'lid_mat': (.04, .04, .04),
    'hollow': (.42, .42, .42), 'halo': (1, 1, 1), 'glimmer': (1, 1, 1), 'valance': (.028, .029, .033),
    'stripe': (.03, .03, .035)}
NAMES = list(COLOURS)
PALETTE = np.array(list(COLOURS.values()))
# Seen only when the lid is open, so the closed car's shade must not darken them.
UNDER_LID = [NAMES.index(name) for name in ('deck', 'deck_edge', 'seal', 'bolt', 'lid_frame', 'lid_fold',
                                            'lid_mat')]


def tag(part, colour):
    return part * 100 + NAMES.index(colour)
