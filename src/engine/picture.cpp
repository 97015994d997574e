#include "engine/picture.h"

#include <png.h>

#include "engine/log.h"

namespace cr {

bool SavePng(const Picture& picture, const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = picture.width;
    image.height = picture.height;
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, picture.pixels.data(), 0, nullptr)) return true;
    LogError("\"{}\" cannot be written: {}", file, image.message);
    return false;
}

Picture LoadPng(const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Picture p;
    if (png_image_begin_read_from_file(&image, file.c_str())) {
        image.format = PNG_FORMAT_RGBA;
        p.pixels.resize(PNG_IMAGE_SIZE(image));
        if (png_image_finish_read(&image, nullptr, p.pixels.data(), 0, nullptr)) {
            p.width = static_cast<int>(image.width);
            p.height = static_cast<int>(image.height);
            return p;
        }
    }
    LogError("\"{}\" cannot be read: {}", file, image.message);
    return {};
}

}  // namespace cr
