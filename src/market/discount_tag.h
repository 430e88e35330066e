#pragma once
#include "engine/engine.h"

/// Writes a price factor into a tag as shoppers read it: 0.7 is "-30%", and in Chinese "7折". The text's parent is the
/// tag; it is hidden at a factor of 1.
void showDiscount(Text& text, float factor);

/// The price that a factor leaves, in words. The full one goes struck out into `was`, which is hidden at a factor of 1.
std::string priceLeft(Text& was, float fullPrice, float factor);
