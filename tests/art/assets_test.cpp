/*
 * Walks the shipped resource folder on disk. Models must be readable through DiskFiles, have
 * meshes and name only pictures that exist, and all files together must stay below a byte limit.
 */
#include "engine/data/files.h"
#include "engine/space/model.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

namespace fs = std::filesystem;

fs::path shipped() { return programFolder() + "/../res/"; }

}

TEST(Assets, TheGameReadsEveryModelAndFindsItsPictures) {
    DiskFiles files(shipped());
    int models = 0;
    for (const auto& entry : fs::recursive_directory_iterator(shipped() / "models")) {
        if (entry.path().extension() != ".glb") continue;
        // DiskFiles is rooted at the resource folder, so it needs the path relative to that.
        std::string name = entry.path().lexically_relative(shipped()), bytes;
        SCOPED_TRACE(name);
        ASSERT_TRUE(files.read(name, bytes));
        Model model = readModel(name, bytes);
        EXPECT_FALSE(model.meshes.empty());
        EXPECT_TRUE(!model.baked() || fs::exists(shipped() / (model.lightmap + ".png")));
        for (const ModelMesh& mesh : model.meshes)
            if (const std::string& picture = mesh.material.picture; !picture.empty())
                EXPECT_TRUE(fs::exists(shipped() / (picture + ".png"))) << picture;
        ++models;
    }
    // With no model found, the loop would check nothing and the test would pass.
    EXPECT_GT(models, 0);
}

TEST(Assets, KeepToTheirLimit) {
    uintmax_t bytes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(shipped()))
        if (entry.is_regular_file()) bytes += entry.file_size();
    EXPECT_LT(bytes, 105'000'000u) << "art/README.md names this limit, too";
}
