#pragma once

/// Or lets it sleep, as its owner has set it.
void keepScreenAwake(bool awake);
