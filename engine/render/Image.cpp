/*
 * Reads PNG through stb_image and JPEG through libjpeg into RGBA bytes, and writes PNG and TGA.
 * Decode picks the reader by the first bytes and checks the size in the header before room for the
 * pixels is taken. Failures in reading come back as an empty optional with a reason, to which Load
 * adds the path.
 */
#include "engine/render/Image.h"

#include <jpeglib.h>

#include <csetjmp>
#include <fstream>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace Engine {

// The upper limit also keeps the byte count small: 8192 x 8192 x 4 is 268435456, which still fits
// an int. Sides below 1 are refused with the same words.
static bool Fits(glm::ivec2 size, std::string& error) {
    if (size.x >= 1 && size.y >= 1 && size.x <= Image::kMaxSide && size.y <= Image::kMaxSide) return true;
    error = "a picture of " + std::to_string(size.x) + " x " + std::to_string(size.y) + " is too large";
    return false;
}

namespace {

// The library leaves its functions by a long jump, past all destructors: what it works with lives here.
class JpegReader {
public:
    // The error handler is set up before ReadHead creates the decompressor, since creating it can
    // already fail. `_info` points into this object, so a reader must stay where it was built.
    JpegReader(std::span<const uint8_t> bytes, std::string& error) : _bytes(bytes), _error(error) {
        _info.err = jpeg_std_error(&_handler.base);
        _handler.base.error_exit = [](j_common_ptr info) {
            auto* handler = reinterpret_cast<Handler*>(info->err);
            info->err->format_message(info, handler->text);
            std::longjmp(handler->failed, 1);
        };
        // Keeps the library's warnings off the error stream.
        _handler.base.output_message = [](j_common_ptr) {};
    }
    ~JpegReader() { jpeg_destroy_decompress(&_info); }

    bool ReadHead() {
        // Set anew in each method, because a jump into a function that has returned is undefined.
        if (setjmp(_handler.failed)) return Fail();
        jpeg_create_decompress(&_info);
        jpeg_mem_src(&_info, _bytes.data(), _bytes.size());
        jpeg_read_header(&_info, TRUE);
        // Must follow the header, which sets a default here. This libjpeg-turbo format fills alpha
        // with 255.
        _info.out_color_space = JCS_EXT_RGBA;
        return true;
    }
    glm::ivec2 Size() const { return glm::ivec2(glm::uvec2(_info.image_width, _info.image_height)); }
    // Expects an image built with Size(), as rows are written straight into its pixels.
    bool ReadInto(Image& image) {
        if (setjmp(_handler.failed)) return Fail();
        jpeg_start_decompress(&_info);
        while (_info.output_scanline < _info.output_height) {
            JSAMPROW row = image.pixels.data() + size_t(_info.output_scanline) * _info.output_width * 4;
            jpeg_read_scanlines(&_info, &row, 1);
        }
        return true;
    }

private:
    struct Handler {
        // Has to stay the first member: error_exit gets a pointer to it and casts that back to
        // Handler.
        jpeg_error_mgr base;
        std::jmp_buf failed;
        char text[JMSG_LENGTH_MAX];
    };
    bool Fail() {
        _error = std::string("broken picture: ") + _handler.text;
        return false;
    }
    std::span<const uint8_t> _bytes;
    std::string& _error;
    jpeg_decompress_struct _info{};
    Handler _handler{};
};

}  // namespace

static std::optional<Image> DecodeJpeg(std::span<const uint8_t> bytes, std::string& error) {
    JpegReader reader(bytes, error);
    if (!reader.ReadHead() || !Fits(reader.Size(), error)) return std::nullopt;
    Image image(reader.Size());
    if (!reader.ReadInto(image)) return std::nullopt;
    return image;
}

std::optional<Image> Image::Decode(std::span<const uint8_t> bytes, std::string& error) {
    // FF D8 is the marker that opens a JPEG.
    if (bytes.size() > 2 && bytes[0] == 0xFF && bytes[1] == 0xD8) return DecodeJpeg(bytes, error);
    // stb_image takes the length as an int, so larger inputs are capped.
    int length = int(std::min<size_t>(bytes.size(), INT32_MAX)), channels = 0;
    glm::ivec2 size;
    if (!stbi_info_from_memory(bytes.data(), length, &size.x, &size.y, &channels)) {
        error = "not a PNG or JPEG picture";
        return std::nullopt;
    }
    if (!Fits(size, error)) return std::nullopt;
    // The 4 asks for RGBA whatever the file holds, so the copy below matches the image's size.
    std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(bytes.data(), length, &size.x, &size.y, &channels, 4), stbi_image_free);
    if (!pixels) {
        error = std::string("broken picture: ") + stbi_failure_reason();
        return std::nullopt;
    }
    Image image(size);
    memcpy(image.pixels.data(), pixels.get(), image.pixels.size());
    return image;
}

std::optional<Image> Image::Load(const std::filesystem::path& file, std::string& error) {
    std::ifstream stream(file, std::ios::binary);
    std::vector<uint8_t> bytes{std::istreambuf_iterator<char>(stream), {}};
    std::optional<Image> image;
    // The iterators read from the buffer and leave the stream's state alone, so this tells whether
    // the file opened.
    if (stream)
        image = Decode(bytes, error);
    else
        error = "cannot be read";
    if (!image) error = file.string() + ": " + error;
    return image;
}

// stb may hand over its output in several pieces, so each is added at the end.
static void Append(void* to, void* data, int length) {
    auto& bytes = *static_cast<std::vector<uint8_t>*>(to);
    bytes.insert(bytes.end(), static_cast<uint8_t*>(data), static_cast<uint8_t*>(data) + length);
}

std::vector<uint8_t> Image::EncodePng() const {
    std::vector<uint8_t> bytes;
    stbi_write_png_to_func(Append, &bytes, size.x, size.y, 4, pixels.data(), size.x * 4);
    return bytes;
}

std::vector<uint8_t> Image::EncodeTga() const {
    std::vector<uint8_t> bytes;
    stbi_write_tga_to_func(Append, &bytes, size.x, size.y, 4, pixels.data());
    return bytes;
}

bool Image::SavePng(const std::filesystem::path& file) const {
    std::vector<uint8_t> bytes = EncodePng();
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    // Closing writes out what is still buffered, so that a failure there shows in good().
    stream.close();
    return !bytes.empty() && stream.good();
}

}  // namespace Engine
