/*
 * Checks that a sealed text opens with its own password, and pins exact hash results so that a
 * changed format shows at once.
 */
#include "runtime/media/WatermarkEncryption.h"

#include <gtest/gtest.h>

using Mark = Orvex::WatermarkEncryption;

TEST(WatermarkEncryptionTest, OnlyThePasswordOpensATextAgain) {
    const std::string text = "player 7, 12:30", sealed = Mark::Encrypt(text, "secret");
    // Sealing the same text twice must not give the same result.
    EXPECT_NE(sealed, Mark::Encrypt(text, "secret"));
    EXPECT_EQ(Mark::Decrypt(sealed, "secret"), text);
    // A wrong password may give nothing or some other text; both pass here.
    EXPECT_NE(Mark::Decrypt(sealed, "Secret"), text);
    // Cut or malformed input gives no value rather than an exception.
    EXPECT_EQ(Mark::Decrypt(sealed.substr(0, 40), "secret"), std::nullopt);
    EXPECT_EQ(Mark::Decrypt("?", "secret"), std::nullopt);
    EXPECT_EQ(Mark::GetSalt().find('\0'), std::string::npos);
}

TEST(WatermarkEncryptionTest, BasicHashHidesTheText) {
    EXPECT_EQ(Mark::GetSha256Hash("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Mark::BasicHash("abc", "|", "1.0"),
              "ba7816b|8f01cfeav1.0,1.63.2,00000007130719,a|16bf8f01cfxx");
    const std::string odd = Mark::BasicHash("01234", "|", "1.0");
    EXPECT_EQ(odd.substr(6, 3), "23|");
    EXPECT_NE(odd.find(",10|"), std::string::npos);
    EXPECT_EQ(Mark::BasicHash("", "|", "1.0"), "f||1.0xxx");
}
