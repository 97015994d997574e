/*
 * Turns encoded pictures into rows of RGBA bytes, and writes and reads PNG files of them.
 * DecodePicture hands the bytes to Decode, which chooses a reader by how they begin; the reader
 * fills the Picture and returns the words of its fault, or an empty string when all went well. The
 * limits travel along as one Sizes, which both readers consult before they take memory for the
 * pixels. SavePng and LoadPng go straight to libpng and apply no limits.
 */
#include "engine/picture.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <png.h>
#include <webp/decode.h>

#include "engine/log.h"

namespace cr {
namespace {

/// A photo has ten or so; each costs as much as a whole picture.
constexpr int kMostJpegScans = 32;

// Limits for the longer side: above most a picture is refused, above kept it is scaled down. With
// kept at 1000, 4000 by 3000 becomes 1000 by 750, and 5000 by 2 becomes 1000 by 1, since no side
// may round to nothing.
struct Sizes {
    int most, kept;
    bool Shrink(int& width, int& height) const {
        const int longest = std::max(width, height);
        if (longest <= kept) return false;
        for (int* side : {&width, &height})
            *side = std::max(1, static_cast<int>(std::lround(static_cast<double>(*side) * kept / longest)));
        return true;
    }
};

// The caller sees to it that at + count stays within bytes. The cast matters where char is signed:
// 0xff would otherwise spread ones over the higher bytes.
uint32_t BigEndian(std::string_view bytes, size_t at, int count) {
    uint32_t n = 0;
    for (int i = 0; i < count; ++i) n = n << 8 | static_cast<uint8_t>(bytes[at + i]);
    return n;
}

int CountJpegScans(std::string_view bytes) {
    int scans = 0;
    for (size_t at = 2; at + 4 <= bytes.size();) {
        const auto kind = static_cast<uint8_t>(bytes[at + 1]);
        // Between segments stand a scan's pixels, where 0xff is followed by 0 or a restart mark, fillers, and marks
        // without a length, behind which scans could hide.
        if (bytes[at] != '\xff' || kind < 0xc0 || kind == 0xff || (kind >= 0xd0 && kind <= 0xd8)) {
            at = std::min(bytes.find('\xff', at + 1), bytes.size());
            continue;
        }
        if (kind == 0xd9) break;
        scans += kind == 0xda;
        // The length counts its own two bytes but not the mark: 0x0011 moves on by 19. Even a
        // length of 0 moves on by 2, so the loop ends.
        at += 2 + BigEndian(bytes, at + 2, 2);
    }
    return scans;
}

/// Only what makes the picture: a few bytes of packed text can unpack to gigabytes.
std::string KeepPngPixels(std::string_view bytes) {
    std::string kept(bytes.substr(0, 8));
    for (size_t at = 8, size; at + 12 <= bytes.size(); at += size) {
        // Length, name and checksum take four bytes each, hence 12 around the data. A piece cut
        // short by the end is kept as far as it goes, for the decoder to judge.
        size = size_t{12} + BigEndian(bytes, at, 4);
        const std::string_view kind = bytes.substr(at + 4, 4);
        for (std::string_view known : {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"})
            if (kind == known) kept += bytes.substr(at, size);
    }
    return kept;
}

std::string DecodeWebP(std::string_view bytes, const Sizes& sizes, Picture& out) {
    WebPDecoderConfig c;
    auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    if (!WebPInitDecoderConfig(&c) || WebPGetFeatures(data, bytes.size(), &c.input) != VP8_STATUS_OK) return "damaged";
    if (c.input.has_animation) return "animated";
    int width = c.input.width, height = c.input.height;
    if (std::max(width, height) > sizes.most) return "too large";
    c.options.use_scaling = sizes.Shrink(width, height);
    c.options.scaled_width = width;
    c.options.scaled_height = height;
    // The library writes straight into this memory, so it must have its final size before its
    // address is taken below.
    out.pixels.resize(size_t{4} * width * height);
    c.output.colorspace = MODE_RGBA;
    c.output.is_external_memory = 1;
    c.output.u.RGBA = {out.pixels.data(), 4 * width, out.pixels.size()};
    if (WebPDecode(data, bytes.size(), &c) != VP8_STATUS_OK) return "damaged";
    out.width = width;
    out.height = height;
    return {};
}

std::string DecodeOther(const char* kind, std::string_view bytes, const Sizes& sizes, Picture& out) {
    GdkPixbufLoader* loader = gdk_pixbuf_loader_new_with_type(kind, nullptr);
    if (!loader) return "unknown here";
    // Asked as soon as the size is known, before memory is taken for the pixels.
    auto choose = +[](GdkPixbufLoader* l, int width, int height, const Sizes* s) {
        // A size of zero is the sign for gdk-pixbuf's readers to give up early.
        if (std::max(width, height) > s->most)
            gdk_pixbuf_loader_set_size(l, 0, 0);
        else if (s->Shrink(width, height))
            gdk_pixbuf_loader_set_size(l, width, height);
    };
    g_signal_connect(loader, "size-prepared", G_CALLBACK(choose), const_cast<Sizes*>(&sizes));
    GError* error = nullptr;
    bool ok = gdk_pixbuf_loader_write(loader, reinterpret_cast<const guchar*>(bytes.data()), bytes.size(), &error);
    // Close must run even after a failed write, so it stands before ok; an error already set must
    // not be handed over again.
    ok = gdk_pixbuf_loader_close(loader, error ? nullptr : &error) && ok;
    // The loader owns what it read, while the two made from it are released here. Turning upright
    // can swap the sides, so the size is taken from the last one.
    if (GdkPixbuf* read = ok ? gdk_pixbuf_loader_get_pixbuf(loader) : nullptr) {
        GdkPixbuf* upright = gdk_pixbuf_apply_embedded_orientation(read);
        GdkPixbuf* full = gdk_pixbuf_add_alpha(upright, false, 0, 0, 0);
        out.width = gdk_pixbuf_get_width(full);
        out.height = gdk_pixbuf_get_height(full);
        const uint8_t* rows = gdk_pixbuf_read_pixels(full);
        for (int y = 0; y < out.height; ++y) {
            // Rows may be padded at the end; Picture has them packed.
            auto* row = rows + static_cast<size_t>(y) * gdk_pixbuf_get_rowstride(full);
            out.pixels.insert(out.pixels.end(), row, row + size_t{4} * out.width);
        }
        g_object_unref(full);
        g_object_unref(upright);
    }
    std::string fault = error ? error->message : out.width ? "" : "damaged or too large";
    g_clear_error(&error);
    g_object_unref(loader);
    return fault;
}

std::string Decode(std::string_view bytes, const Sizes& sizes, Picture& out) {
    // By its first bytes, so that nothing from outside reaches the library's rarer readers.
    if (bytes.starts_with("\x89PNG")) return DecodeOther("png", KeepPngPixels(bytes), sizes, out);
    if (bytes.starts_with("RIFF") && bytes.substr(0, 12).ends_with("WEBP")) return DecodeWebP(bytes, sizes, out);
    if (!bytes.starts_with("\xff\xd8")) return "not PNG, JPEG or WebP";
    if (CountJpegScans(bytes) > kMostJpegScans) return "of too many scans";
    return DecodeOther("jpeg", bytes, sizes, out);
}

}  // namespace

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
        // The size depends on the format, which therefore is set first.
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

// Pixels left by a failed reader go with p: the caller gets a fresh, empty Picture.
Picture DecodePicture(std::string_view bytes, int mostPixels, int keptPixels) {
    Picture p;
    const std::string fault = Decode(bytes, {mostPixels, keptPixels}, p);
    if (fault.empty()) return p;
    LogWarning("a picture is {}", fault);
    return {};
}

}  // namespace cr
