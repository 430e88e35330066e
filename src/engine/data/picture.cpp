#include "engine/data/picture.h"
#include <png.h>

std::optional<Picture> Picture::fromPng(const std::string& bytes) {
    constexpr unsigned largestSide = 8192;  // a damaged header must not make us ask for gigabytes
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
    if (image.width > largestSide || image.height > largestSide) {
        png_image_free(&image);
        return {};
    }
    image.format = PNG_FORMAT_RGBA;
    Picture picture{int(image.width), int(image.height), std::vector<glm::u8vec4>(size_t(image.width) * image.height)};
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) return {};
    return picture;
}

std::string Picture::toPng() const {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = unsigned(width),
                    .height = unsigned(height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}
