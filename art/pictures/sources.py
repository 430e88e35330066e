"""The game's content, which says what cars, parts and packs there are."""
from content import Content

CONTENT = Content()
ECONOMY = CONTENT.economy
