/*
 * Runs OpenSSL between two buffers in memory instead of on a socket. Feed and Seal both end in
 * Advance, which takes the handshake as far as it goes, then encrypts what waits and decrypts what
 * has come. The results lie ready for TakeSealed and TakePlain. TakeSealed is to be asked after
 * Feed as well, because answers of the handshake collect there.
 */
#include "engine/net/tls.h"

#include <arpa/inet.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "engine/core/exception.h"
#include "engine/core/log.h"

namespace engine::net {

namespace {

// Takes the oldest error of this thread and drops the rest, so that they aren't blamed on a later
// call. OpenSSL has no text for some codes.
std::string Reason()
{
    const auto code = ERR_get_error();
    ERR_clear_error();
    const char* text = code ? ERR_reason_error_string(code) : nullptr;
    return text ? text : "unknown reason";
}

void Need(bool worked, const std::string& file)
{
    if (!worked) throw IOException("TLS can't use \"" + file + "\": " + Reason());
}

std::shared_ptr<ssl_ctx_st> NewContext(const SSL_METHOD* method)
{
    std::shared_ptr<ssl_ctx_st> context(SSL_CTX_new(method), SSL_CTX_free);
    if (!context) throw IOException("no TLS: " + Reason());
    SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    return context;
}

}

std::shared_ptr<TlsContext> TlsContext::ForServer(const TlsFiles& files)
{
    auto made = std::make_shared<TlsContext>();
    made->_context = NewContext(TLS_server_method());
    made->_isServer = true;
    auto* context = made->_context.get();
    Need(SSL_CTX_use_certificate_chain_file(context, files.Certificate.c_str()) == 1, files.Certificate);
    Need(SSL_CTX_use_PrivateKey_file(context, files.Key.c_str(), SSL_FILETYPE_PEM) == 1, files.Key);
    Need(SSL_CTX_check_private_key(context) == 1, files.Key);
    return made;
}

std::shared_ptr<TlsContext> TlsContext::ForClient(const TlsFiles& files)
{
    auto made = std::make_shared<TlsContext>();
    made->_context = NewContext(TLS_client_method());
    auto* context = made->_context.get();
    SSL_CTX_set_default_verify_paths(context);
    if (!files.Authority.empty()) {
        Need(SSL_CTX_load_verify_locations(context, files.Authority.c_str(), nullptr) == 1, files.Authority);
    }
    // Without this a client would go on with a certificate that failed the check, whether of
    // authority or of host.
    SSL_CTX_set_verify(context, SSL_VERIFY_PEER, nullptr);
    return made;
}

Tls::Tls(std::shared_ptr<TlsContext> context, const std::string& host)
    : _context(std::move(context)), _ssl(SSL_new(_context->_context.get()), SSL_free)
{
    if (!_ssl) throw IOException("no TLS: " + Reason());
    // The connection owns both buffers from here on and frees them with itself. An empty one asks
    // for a retry, which Succeeded takes as waiting.
    SSL_set_bio(_ssl.get(), BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
    if (_context->_isServer) {
        SSL_set_accept_state(_ssl.get());
        return;
    }
    SSL_set_connect_state(_ssl.get());
    in_addr address;
    // Certificates list addresses apart from names, so each has its own check. The name is also
    // told to the server, which isn't allowed for an address.
    if (inet_pton(AF_INET, host.c_str(), &address) == 1) {
        X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(_ssl.get()), host.c_str());
    } else {
        SSL_set1_host(_ssl.get(), host.c_str());
        SSL_set_tlsext_host_name(_ssl.get(), host.c_str());
    }
    // The client speaks first: its greeting now waits in TakeSealed. A server has nothing to say
    // before the first Feed.
    Advance();
}

Tls::~Tls() = default;

void Tls::Seal(ByteView plain)
{
    _waiting.insert(_waiting.end(), plain.begin(), plain.end());
    Advance();
}

void Tls::Feed(ByteView sealed)
{
    BIO_write(SSL_get_rbio(_ssl.get()), sealed.data(), static_cast<int>(sealed.size()));
    Advance();
}

void Tls::Advance()
{
    if (_hasFailed) return;
    ERR_clear_error();  // another connection's errors would be taken for this one's
    if (!SSL_is_init_finished(_ssl.get()) && !Succeeded(SSL_do_handshake(_ssl.get()))) return;
    // The write takes everything or nothing, so clearing the whole buffer loses no bytes. Empty
    // input must not reach SSL_write.
    if (!_waiting.empty() && Succeeded(SSL_write(_ssl.get(), _waiting.data(), static_cast<int>(_waiting.size())))) {
        _waiting.clear();
    }
    std::uint8_t part[16 * 1024];
    // Reads until OpenSSL wants more, as one Feed may bring several records and what is left would
    // lie there until the next call.
    for (;;) {
        const int count = SSL_read(_ssl.get(), part, sizeof part);
        if (!Succeeded(count)) return;
        _plain.insert(_plain.end(), part, part + count);
    }
}

// Whether it was done. What only waits for more bytes is no failure.
bool Tls::Succeeded(int result)
{
    if (result > 0) return true;
    const int why = SSL_get_error(_ssl.get(), result);
    if (why == SSL_ERROR_WANT_READ || why == SSL_ERROR_WANT_WRITE) return false;
    _hasFailed = true;
    // An orderly goodbye also counts as failed, since nothing more will come, but it deserves no
    // warning.
    if (why != SSL_ERROR_ZERO_RETURN) LogWarning("TLS connection refused: " + Reason());
    return false;
}

Bytes Tls::TakeSealed()
{
    auto* out = SSL_get_wbio(_ssl.get());
    Bytes sealed(BIO_ctrl_pending(out));
    if (!sealed.empty()) BIO_read(out, sealed.data(), static_cast<int>(sealed.size()));
    return sealed;
}

Bytes Tls::TakePlain() { return std::exchange(_plain, {}); }

}
