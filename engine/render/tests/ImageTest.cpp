/*
 * Encodes a small two-coloured JPEG with libjpeg and feeds it to Image::Decode, first whole and
 * then damaged in thousands of ways.
 */
#include "engine/render/Image.h"

#include <gtest/gtest.h>
#include <jpeglib.h>

#include <random>

namespace Engine {
namespace {

std::vector<uint8_t> JpegOf(int side) {
    jpeg_compress_struct info;
    jpeg_error_mgr errors;
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&info, &bytes, &size);
    info.image_width = info.image_height = JDIMENSION(side);
    info.input_components = 3;
    info.in_color_space = JCS_RGB;
    jpeg_set_defaults(&info);
    jpeg_start_compress(&info, TRUE);
    std::vector<uint8_t> row;
    // A row has red 200, green 100, and blue 0 in its left half and 250 in its right, so a decoded
    // pixel tells its side.
    for (int x = 0; x < side; ++x) row.insert(row.end(), {200, 100, uint8_t(x < side / 2 ? 0 : 250)});
    for (JSAMPROW rows[] = {row.data()}; info.next_scanline < info.image_height;)
        jpeg_write_scanlines(&info, rows, 1);
    jpeg_finish_compress(&info);
    // The library allocated the buffer with malloc, so the bytes are copied out before free.
    const std::vector<uint8_t> jpeg(bytes, bytes + size);
    jpeg_destroy_compress(&info);
    free(bytes);
    return jpeg;
}

TEST(ImageTest, DamagedJpegsDoNoHarm) {
    const std::vector<uint8_t> jpeg = JpegOf(32);
    std::string error;
    const auto whole = Image::Decode(jpeg, error);
    ASSERT_TRUE(whole) << error;
    EXPECT_EQ(whole->size, glm::ivec2(32));
    EXPECT_NEAR(whole->At(3, 20)[0], 200, 8);
    EXPECT_NEAR(whole->At(28, 20)[2], 250, 8);
    EXPECT_EQ(whole->At(28, 20)[3], 255);

    std::minstd_rand random(1);
    for (int round = 0; round < 3000; ++round) {
        std::vector<uint8_t> damaged = jpeg;
        // Counting from 2 spares the first two bytes, the JPEG start marker, so the damage lies
        // behind it.
        for (int i = 0; i < 4; ++i) damaged[2 + random() % (damaged.size() - 2)] = uint8_t(random());
        damaged.erase(damaged.end() - int(random() % 40), damaged.end());
        error.clear();
        // Slight damage may still decode; a failure has to give its reason.
        if (!Image::Decode(damaged, error)) {
            ASSERT_FALSE(error.empty());
        }
    }
}

}  // namespace
}  // namespace Engine
