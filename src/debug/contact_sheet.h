/*
 * Writes pictures as PNG files and joins pictures of equal size into one sheet, row by row from
 * the top left. The sheet is complete after each `add`, so `all` can be written at any time.
 */
#pragma once
#include "engine/data/files.h"
#include "engine/data/picture.h"
#include <algorithm>
#include <stdexcept>

inline void writePicture(const std::string& folder, const std::string& name, const Picture& picture) {
    const std::string file = name + ".png";
    if (!DiskFiles(folder).write(file, picture.toPng()))
        throw std::runtime_error("cannot write " + folder + "/" + file);
}

/// Pictures of one size, laid out in rows.
class ContactSheet {
public:
    explicit ContactSheet(int columns = 7) : columns(columns) {}

    void add(const Picture& picture) {
        // With 7 columns and pictures of 100 by 50, the ninth finds `count` at 8 and goes to left
        // 100, top 50.
        int left = count % columns * picture.width, top = count / columns * picture.height;
        count++;
        all.width = columns * picture.width;
        all.height = top + picture.height;
        // The width is the same each time, so growing adds rows at the end and leaves earlier
        // pixels in place.
        all.pixels.resize(size_t(all.width * all.height));
        for (int y = 0; y < picture.height; y++)
            std::copy_n(&picture.pixels[size_t(y * picture.width)], picture.width,
                        &all.pixels[size_t((top + y) * all.width + left)]);
    }

    Picture all;

private:
    int columns, count = 0;
};
