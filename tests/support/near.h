/*
 * Compares two points in space and names both when the check fails.
 */
#pragma once
#include <glm/glm.hpp>
#include <gtest/gtest.h>

/// `EXPECT_TRUE(near(worldPosition(node), {1, 2, 3}));`
inline testing::AssertionResult near(glm::vec3 found, glm::vec3 wanted, float tolerance = 1e-3f) {
    // The tolerance bounds the straight distance: 0.0008 off on two axes gives about 0.0011 and
    // fails at 0.001.
    return testing::AssertionResult(glm::distance(found, wanted) <= tolerance)
           << "found " << found.x << " " << found.y << " " << found.z << ", wanted " << wanted.x << " " << wanted.y
           << " " << wanted.z;
}
