"""What bought parts are made of. The game knows these finishes by name: 'paint' takes the car's colour, and a king
car's own 'rim', 'chrome' and 'accent' are gilded."""
from paints import Finish, Paint

BODY = Paint('#FFFFFF', Finish('paint', 0, .32))
LACQUER, ACCENT, TRIM = Finish('lacquer', 0, .35), Finish('accent', 0, .35), Finish('trim', 0, .55)
RIM, CHROME, LAMP = Finish('rim', 0, .35), Finish('chrome', 1, .18), Finish('lamp', 0, .12)

CARBON, WEAVE, WHITE = Paint('#262A34', TRIM), Paint('#3A4150', TRIM), Paint('#F6F8FA', LACQUER)
VOID, BRAKE_DISC = Paint('#0E1014', TRIM), Paint('#737A86', TRIM)
POLISHED, FOG_LAMP = Paint('#E6EBF2', CHROME), Paint('#FFE98A', LAMP)

# As on the icons, a part's accent tells its grade.
GREEN, ORANGE, BLUE, RED, VIOLET, GOLD = (Paint(colour, ACCENT) for colour in (
    '#2FBC58', '#FF8A2E', '#2F92F0', '#EE3B2A', '#9A52F4', '#FFC62E'))
