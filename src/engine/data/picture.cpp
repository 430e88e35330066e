/*
 * Turns PNG and JPEG bytes into RGBA pixels, and pixels back into PNG bytes. Both readers read the
 * header first and check its sides before they make room for pixels, and only then decode. A
 * failed read gives no picture, a failed write an empty string.
 */
#include "engine/data/picture.h"
#include <memory>
#include <png.h>
#include <turbojpeg.h>

static constexpr unsigned largestSide = 8192;  // a damaged header must not make us ask for gigabytes

std::optional<Picture> Picture::fromPng(const std::string& bytes) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
    if (image.width > largestSide || image.height > largestSide) {
        // Reading frees the image itself when it finishes or fails; leaving between the two calls
        // does not.
        png_image_free(&image);
        return {};
    }
    // Set after the header is read, which fills in the file's own format. Four bytes a pixel fit
    // `u8vec4`; at 8192 x 8192 that makes 256 MiB at most.
    image.format = PNG_FORMAT_RGBA;
    Picture picture{int(image.width), int(image.height), std::vector<glm::u8vec4>(size_t(image.width) * image.height)};
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) return {};
    return picture;
}

std::optional<Picture> Picture::fromJpeg(const std::string& bytes) {
    std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
    const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
    int width = 0, height = 0, sampling = 0, colours = 0;
    if (tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colours) != 0) return {};
    // A negative side turns into a huge unsigned one and is refused, too.
    if (unsigned(width) > largestSide || unsigned(height) > largestSide) return {};
    Picture picture{width, height, std::vector<glm::u8vec4>(size_t(width) * height)};
    auto* pixels = reinterpret_cast<unsigned char*>(picture.pixels.data());
    if (tjDecompress2(reader.get(), data, bytes.size(), pixels, width, 0, height, TJPF_RGBA, 0) != 0) return {};
    return picture;
}

std::string Picture::toPng() const {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = unsigned(width),
                    .height = unsigned(height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    // An upper bound to write into; the call then puts the true length into `size`.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}
