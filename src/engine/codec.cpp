#include "engine/codec.h"

#include <array>
#include <filesystem>
#include <fstream>

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>
#include <zip.h>
#include <zlib.h>

namespace eng {
namespace fs = std::filesystem;

namespace {
constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::size_t chunk = 64 << 10;

const unsigned char* bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

template <auto free> struct Free {
    void operator()(auto* object) const { free(object); }
};
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, Free<EVP_CIPHER_CTX_free>>;
using Digest = std::unique_ptr<EVP_MD_CTX, Free<EVP_MD_CTX_free>>;
using Archive = std::unique_ptr<zip_t, Free<zip_discard>>;
using Entry = std::unique_ptr<zip_file_t, Free<zip_fclose>>;
}

std::string base64(std::string_view plain) {
    std::string text;
    text.reserve((plain.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < plain.size(); i += 3) {
        const auto byte = [&](std::size_t at) { return at < plain.size() ? bytes(plain)[at] : 0u; };
        const unsigned bits = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
        for (int part = 0; part < 4; part++)
            text += i + part <= plain.size() ? alphabet[bits >> (18 - 6 * part) & 63] : '=';
    }
    return text;
}

std::optional<std::string> unbase64(std::string_view text) {
    if (text.size() % 4) return {};
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    std::string plain;
    plain.reserve(text.size() / 4 * 3);
    unsigned bits = 0;
    for (std::size_t i = 0; i < text.size(); i++) {
        const auto value = i < text.size() - padding ? alphabet.find(text[i]) : 0;
        if (value == alphabet.npos) return {};
        bits = bits << 6 | static_cast<unsigned>(value);
        if (i % 4 == 3)
            for (int shift = 16; shift >= 0; shift -= 8) plain += static_cast<char>(bits >> shift);
    }
    plain.resize(plain.size() - padding);
    return plain;
}

std::string gzip(std::string_view plain) {
    constexpr int gzipFormat = 15 + 16;
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK) return {};
    std::string packed(deflateBound(&stream, plain.size()), '\0');
    stream.next_in = const_cast<unsigned char*>(bytes(plain));
    stream.avail_in = static_cast<unsigned>(plain.size());
    stream.next_out = bytes(packed);
    stream.avail_out = static_cast<unsigned>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> gunzip(std::string_view packed, std::size_t limit) {
    constexpr int gzipFormat = 15 + 16;
    z_stream stream{};
    if (inflateInit2(&stream, gzipFormat) != Z_OK) return {};
    stream.next_in = const_cast<unsigned char*>(bytes(packed));
    stream.avail_in = static_cast<unsigned>(packed.size());
    std::string plain;
    int state = Z_OK;
    while (state == Z_OK && stream.total_out <= limit) {
        plain.resize(std::max(chunk, plain.size() * 2));
        stream.next_out = bytes(plain) + stream.total_out;
        stream.avail_out = static_cast<unsigned>(plain.size() - stream.total_out);
        state = inflate(&stream, Z_NO_FLUSH);
    }
    inflateEnd(&stream);
    plain.resize(stream.total_out);
    if (state != Z_STREAM_END || plain.size() > limit) return {};
    return plain;
}

namespace {
std::optional<std::string> crypt(std::string_view text, std::string_view key, bool encrypt) {
    if (key.size() != 32) {
        log(Level::Error, "a cipher key must have 32 bytes");
        return {};
    }
    const Cipher cipher(EVP_CIPHER_CTX_new());
    std::string result(text.size() + 16, '\0');
    int body{}, rest{};
    const bool good =
        EVP_CipherInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr, bytes(key), nullptr, encrypt) &&
        EVP_CipherUpdate(cipher.get(), bytes(result), &body, bytes(text), static_cast<int>(text.size())) &&
        EVP_CipherFinal_ex(cipher.get(), bytes(result) + body, &rest);
    if (!good) return {};
    result.resize(body + rest);
    return result;
}

std::string finish(const Digest& digest) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> sum;
    unsigned size{};
    EVP_DigestFinal_ex(digest.get(), sum.data(), &size);
    std::string hex;
    for (unsigned i = 0; i < size; i++) (hex += "0123456789abcdef"[sum[i] / 16]) += "0123456789abcdef"[sum[i] % 16];
    return hex;
}
}

std::string aes(std::string_view plain, std::string_view key) { return crypt(plain, key, true).value_or(""); }
std::optional<std::string> unaes(std::string_view secret, std::string_view key) { return crypt(secret, key, false); }

std::string md5(std::string_view text) {
    const Digest digest(EVP_MD_CTX_new());
    EVP_DigestInit_ex(digest.get(), EVP_md5(), nullptr);
    EVP_DigestUpdate(digest.get(), text.data(), text.size());
    return finish(digest);
}

std::string md5File(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const Digest digest(EVP_MD_CTX_new());
    EVP_DigestInit_ex(digest.get(), EVP_md5(), nullptr);
    std::string part(chunk, '\0');
    while (file.read(part.data(), chunk) || file.gcount()) EVP_DigestUpdate(digest.get(), part.data(), file.gcount());
    return file.is_open() && !file.bad() ? finish(digest) : "";
}

namespace {
constexpr zip_int64_t mostEntries = 10000;

bool staysInside(std::string_view name) {
    if (name.empty() || name[0] == '/' || name.find_first_of("\\:") != name.npos) return false;
    return std::ranges::none_of(fs::path(name), [](const fs::path& part) { return part == ".."; });
}

bool unpack(zip_t* archive, const fs::path& folder) {
    const auto count = zip_get_num_entries(archive, 0);
    if (count > mostEntries) return false;
    for (zip_int64_t i = 0; i < count; i++) {
        const char* name = zip_get_name(archive, i, 0);
        if (!name || !staysInside(name)) return false;
    }

    std::size_t left = mostUnpacked;
    std::string part(chunk, '\0');
    for (zip_int64_t i = 0; i < count; i++) {
        const std::string name = zip_get_name(archive, i, 0);
        const fs::path path = folder / name;
        std::error_code error;
        fs::create_directories(name.ends_with('/') ? path : path.parent_path(), error);
        if (error) return false;
        if (name.ends_with('/')) continue;

        const Entry entry(zip_fopen_index(archive, i, 0));
        std::ofstream file(path, std::ios::binary);
        if (!entry || !file) return false;
        zip_int64_t size;
        while ((size = zip_fread(entry.get(), part.data(), chunk)) > 0) {
            if (static_cast<std::size_t>(size) > left) return false;
            left -= size;
            file.write(part.data(), size);
        }
        file.close();
        if (size < 0 || !file) return false;
    }
    return true;
}
}

bool unzip(const std::string& path, const std::string& folder) {
    const Archive archive(zip_open(path.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, nullptr));
    const std::string fresh = folder + unfinished;
    std::error_code error;
    fs::remove_all(fresh, error);
    bool good = archive && fs::create_directories(fresh, error) && unpack(archive.get(), fresh);
    if (good) {
        fs::rename(fresh, folder, error);  // refuses a folder that holds something
        good = !error;
    }
    if (!good) {
        log(Level::Warning, "cannot unpack " + path);
        fs::remove_all(fresh, error);
    }
    return good;
}

bool writeFile(const std::string& path, std::string_view text) {
    const std::string fresh = path + unfinished;
    std::error_code error;
    if (const auto folder = fs::path(path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool good = true;
    while (good && !text.empty()) {
        const auto written = write(file, text.data(), text.size());
        good = written > 0;
        if (good) text.remove_prefix(written);
    }
    good = good && fsync(file) == 0;  // or a power cut could leave an empty file under the final name
    good = close(file) == 0 && good && rename(fresh.c_str(), path.c_str()) == 0;
    if (!good) unlink(fresh.c_str());
    return good;
}

std::optional<std::string> readFile(const std::string& path) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return {};
    std::ifstream file(path, std::ios::binary);
    std::string text((std::istreambuf_iterator<char>(file)), {});
    if (!file.is_open() || file.bad()) return {};
    return text;
}
}
