#include "engine/codec.h"
#include "TestFolder.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <zip.h>

using namespace eng;

namespace {
class FilesTest : public testing::Test {
protected:
    std::string zip(const std::vector<std::pair<std::string, std::string>>& entries) {
        const std::string path = folder + "/archive.zip";
        zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const auto& [name, text] : entries)
            zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
        zip_close(archive);
        return path;
    }

    TestFolder place;
    std::string folder = place.path;
};

std::string unhex(std::string_view hex) {
    std::string text;
    for (std::size_t i = 0; i < hex.size(); i += 2)
        text += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return text;
}
}

TEST(Codec, Base64) {
    const std::pair<std::string, std::string> vectors[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF", "+/8="}};
    for (const auto& [plain, text] : vectors) {
        EXPECT_EQ(base64(plain), text);
        EXPECT_EQ(unbase64(text), plain);
    }
    for (const auto bad : {"Zg", "Zg=", "Z===", "=Zg=", "Zm 9", "Zm9v====", "Z-=="}) EXPECT_FALSE(unbase64(bad)) << bad;
}

TEST(Codec, Aes) {
    const auto key = unhex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
    const auto plain = unhex("6bc1bee22e409f96e93d7e117393172a"), secret = unhex("f3eed1bdb5d2a03c064b5a7e3db181f8");
    EXPECT_EQ(aes(plain, key).substr(0, 16), secret);
    EXPECT_EQ(aes(plain, key).size(), 32u) << "a whole block of padding";
    for (const std::string text : {"", "short", "sixteen letters!"}) EXPECT_EQ(unaes(aes(text, key), key), text);
    EXPECT_FALSE(unaes(secret, key)) << "no padding";
    EXPECT_FALSE(unaes("", key));
    EXPECT_FALSE(unaes(aes(plain, key), "short key"));
}

TEST_F(FilesTest, Md5) {
    EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    const std::string large(200000, 'x');
    ASSERT_TRUE(writeFile(folder + "/new/large", large));
    EXPECT_EQ(md5File(folder + "/new/large"), md5(large));
    EXPECT_EQ(md5File(folder + "/new"), "");
    EXPECT_EQ(md5File(folder + "/none"), "");
}

TEST(Codec, Gzip) {
    for (const auto& text : {std::string(), std::string("text"), std::string(300000, 'x')})
        EXPECT_EQ(gunzip(gzip(text)), text);
    EXPECT_EQ(gunzip(gzip("12345"), 5), "12345");
    EXPECT_FALSE(gunzip(gzip("123456"), 5));
    EXPECT_FALSE(gunzip("no gzip"));
    EXPECT_FALSE(gunzip(gzip(std::string(1000, 'x')).substr(0, 20)));
    EXPECT_FALSE(gunzip(gzip(std::string(20 << 20, 0)))) << "a small text that fills the memory";
}

TEST_F(FilesTest, UnpacksWhole) {
    const auto archive = zip({{"Items.csv", "a^b"}, {"sub/", ""}, {"sub/deep/Heroes.csv", std::string(100000, 'h')}});
    EXPECT_TRUE(unzip(archive, folder + "/out"));
    EXPECT_EQ(readFile(folder + "/out/Items.csv"), "a^b");
    EXPECT_EQ(readFile(folder + "/out/sub/deep/Heroes.csv")->size(), 100000u);
    EXPECT_FALSE(unzip(archive, folder + "/out")) << "the folder is not new";
}

TEST_F(FilesTest, RefusesWhatLeavesTheFolderOrFillsTheDisk) {
    const std::string large(30 << 20, 0);
    const std::vector<std::pair<std::string, std::string>> archives[] = {
        {{"good", "1"}, {"../bad", "2"}},           {{"a/../../bad", "2"}},    {{"/tmp/bad", "2"}}, {{"..\\bad", "2"}},
        {{"a", large}, {"b", large}, {"c", large}}, {{"a", "1"}, {"a/b", "2"}}};
    for (const auto& entries : archives) {
        EXPECT_FALSE(unzip(zip(entries), folder + "/out/new")) << entries.back().first;
        EXPECT_FALSE(std::filesystem::exists(folder + "/out/new"));
        EXPECT_FALSE(std::filesystem::exists(folder + "/out/new.part"));
        EXPECT_FALSE(std::filesystem::exists(folder + "/out/bad"));
    }
    ASSERT_TRUE(writeFile(folder + "/broken", "PK no archive"));
    EXPECT_FALSE(unzip(folder + "/broken", folder + "/out/new"));
}

TEST_F(FilesTest, AFileIsWrittenWholeOrNotAtAll) {
    EXPECT_TRUE(writeFile(folder + "/file", "old"));
    EXPECT_TRUE(writeFile(folder + "/file", "new"));
    EXPECT_EQ(readFile(folder + "/file"), "new");
    EXPECT_FALSE(writeFile(folder + "/file/below", "x"));
    EXPECT_FALSE(readFile(folder));
}
