#include "server/Codec.h"

#include <memory>
#include <openssl/evp.h>
#include <vector>
#include <zlib.h>

namespace server {
namespace {

constexpr std::size_t largestSave = 64 << 20;

std::string toBase64(const std::string& bytes) {
    std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
    const int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                     reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size);
    return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
    const std::unique_ptr<EVP_ENCODE_CTX, decltype(&EVP_ENCODE_CTX_free)> context(EVP_ENCODE_CTX_new(),
                                                                                  EVP_ENCODE_CTX_free);
    std::string bytes(text.size() + 4, '\0');
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    int size{}, rest{};
    EVP_DecodeInit(context.get());
    if (EVP_DecodeUpdate(context.get(), out, &size, reinterpret_cast<const unsigned char*>(text.data()),
                         int(text.size())) < 0)
        return {};
    if (EVP_DecodeFinal(context.get(), out + size, &rest) < 0) return {};
    bytes.resize(size + rest);
    return bytes;
}

std::optional<std::string> cipher(std::string_view in, std::string_view key, bool encrypt) {
    if (key.size() != 32) return {};
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    std::string bytes(in.size() + 32, '\0');
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    int size{}, rest{};
    EVP_CipherInit_ex(context.get(), EVP_aes_256_ecb(), nullptr, reinterpret_cast<const unsigned char*>(key.data()),
                      nullptr, encrypt);
    if (!EVP_CipherUpdate(context.get(), out, &size, reinterpret_cast<const unsigned char*>(in.data()), int(in.size())))
        return {};
    if (!EVP_CipherFinal_ex(context.get(), out + size, &rest)) return {};
    bytes.resize(size + rest);
    return bytes;
}

// 16 asks zlib for the gzip format.
constexpr int gzipFormat = 15 + 16;

std::string deflated(std::string_view text) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, 8, Z_DEFAULT_STRATEGY);
    std::string out(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = uInt(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

std::optional<std::string> inflated(const std::string& bytes) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipFormat) != Z_OK) return {};
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    std::string out;
    std::vector<char> piece(1 << 16);
    for (;;) {
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = uInt(piece.size());
        const int state = inflate(&stream, Z_NO_FLUSH);
        out.append(piece.data(), piece.size() - stream.avail_out);
        if (state == Z_STREAM_END) return out;
        if (state != Z_OK || out.size() > largestSave) return {};
    }
}

}

std::string md5(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size{};
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    std::string hex;
    for (unsigned i = 0; i < size; ++i) {
        hex += "0123456789abcdef"[digest[i] >> 4];
        hex += "0123456789abcdef"[digest[i] & 15];
    }
    return hex;
}

std::string signature(const Params& params, std::string_view appKey) {
    std::string joined;
    for (const auto& [key, value] : params) {
        if (key == "sign") continue;
        if (!joined.empty()) joined += '&';
        joined += key + "=" + value;
    }
    return md5(md5(joined).append(appKey));
}

std::string pack(std::string_view text, std::string_view key) {
    return toBase64(cipher(deflated(text), key, true).value_or(""));
}

std::optional<std::string> unpack(std::string_view packed, std::string_view key) {
    const auto secret = fromBase64(packed);
    const auto bytes = secret ? cipher(*secret, key, false) : std::nullopt;
    return bytes ? inflated(*bytes) : std::nullopt;
}

}
