#pragma once

/// A camera's `fov` that keeps the width in sight: a screen taller than the designed one sees more above and below
/// instead of less to the sides.
float fovForWidth(float fovAsDesigned);
