#pragma once

#include <memory>
#include <string>

#include "engine/core/bytes.h"

struct ssl_ctx_st;
struct ssl_st;

namespace engine::net {

// The files of a TLS end. A server needs certificate and key. A client trusts the system's authorities, and that of
// the file if one is named.
struct TlsFiles {
    std::string Certificate;
    std::string Key;
    std::string Authority;
};

// What all connections of one end share. An IOException names a file that cannot be used.
class TlsContext {
public:
    static std::shared_ptr<TlsContext> ForServer(const TlsFiles& files);
    static std::shared_ptr<TlsContext> ForClient(const TlsFiles& files);

private:
    friend class Tls;
    std::shared_ptr<ssl_ctx_st> _context;
    bool _isServer = false;
};

// One encrypted connection that does no input or output itself: plain bytes go in on one side and sealed ones come out
// on the other, whatever carries them.
class Tls {
public:
    // A client names the host that it means to reach; a certificate for another one is refused.
    explicit Tls(std::shared_ptr<TlsContext> context, const std::string& host = "");
    ~Tls();

    void Seal(ByteView plain);   // waits inside until the other end has shown who it is
    void Feed(ByteView sealed);  // what arrived

    Bytes TakeSealed();  // to be sent
    Bytes TakePlain();   // to be read
    bool HasFailed() const { return _hasFailed; }

private:
    void Advance();
    bool Succeeded(int result);

    std::shared_ptr<TlsContext> _context;
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> _ssl;
    Bytes _waiting;
    Bytes _plain;
    bool _hasFailed = false;
};

}
