"""Plays the main loop with the economy's figures.

The rules follow the formulas of the game. What a player chooses and how long actions take are assumptions:
[time] in model.toml and the players in game.py. Nobody here pays real money.
"""
