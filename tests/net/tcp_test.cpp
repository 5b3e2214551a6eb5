#include "engine/net/tcp.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/core/exception.h"

using namespace engine;
using namespace engine::net;

namespace {

// A certificate that vouches for itself and for 127.0.0.1, as a player who serves friends would make one.
class Certificate {
public:
    Certificate()
    {
        std::filesystem::create_directories(_folder);
        Write();
    }
    ~Certificate() { std::filesystem::remove_all(_folder); }

    TcpSettings Server(bool isAlwaysSealed) const { return {{_certificate, _key, ""}, isAlwaysSealed}; }
    TcpSettings Member(bool isAlwaysSealed) const { return {{"", "", _certificate}, isAlwaysSealed}; }

private:
    void Write() const;

    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("tcp_test." + std::to_string(getpid()));
    const std::string _certificate = _folder / "certificate.pem";
    const std::string _key = _folder / "key.pem";
};

void Certificate::Write() const
{
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    auto* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* reach = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, reach, -1);
    X509_sign(certificate, key, EVP_sha256());

    FILE* file = fopen(_certificate.c_str(), "w");
    PEM_write_X509(file, certificate);
    fclose(file);
    file = fopen(_key.c_str(), "w");
    PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr);
    fclose(file);
    X509_EXTENSION_free(reach);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

// Polls both ends until the question is answered, for at most five seconds.
template<class Question> bool Until(Question question)
{
    for (int i = 0; i < 5000; ++i) {
        if (question()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

struct Ends {
    Ends(const TcpSettings& served, const TcpSettings& asked) : listener(0, served)
    {
        here = ConnectTcp("127.0.0.1", listener.Port(), asked);
        Until([&] { return (there = listener.Accept()) != nullptr; });
    }

    // What `to` receives of it.
    static Bytes Through(Link& from, Link& to, const Bytes& message)
    {
        from.Send(message);
        std::optional<Bytes> got;
        Until([&] {
            from.Receive();  // a poll also sends what is left
            got = to.Receive();
            return got || to.IsClosed();
        });
        return got.value_or(Bytes{});
    }

    TcpListener listener;
    std::unique_ptr<Link> here, there;
};

}

TEST(Tcp, CarriesWholeMessagesPlainAndSealed)
{
    const Certificate certificate;
    for (const bool isSealed : {false, true}) {
        Ends ends(certificate.Server(isSealed), certificate.Member(isSealed));
        Bytes large(700'000);
        for (std::size_t i = 0; i < large.size(); ++i) large[i] = static_cast<std::uint8_t>(i * 7);
        EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1, 2, 3}), (Bytes{1, 2, 3}));
        EXPECT_EQ(Ends::Through(*ends.there, *ends.here, large), large);
        ends.here->Send(Bytes{4});
        ends.here.reset();
        EXPECT_FALSE(ends.there->IsClosed());
        std::optional<Bytes> last;
        EXPECT_TRUE(Until([&] { return (last = ends.there->Receive()).has_value(); }));
        EXPECT_TRUE(Until([&] { return ends.there->Receive() || ends.there->IsClosed(); }));
    }
}

TEST(Tcp, TrustsNoStrangersCertificate)
{
    const Certificate certificate;
    Ends ends(certificate.Server(true), {{}, true});
    EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1}), Bytes{});
    EXPECT_TRUE(Until([&] { return !ends.here->Receive() && ends.here->IsClosed(); }));
    EXPECT_THROW(TcpListener(0, {{"nowhere.pem", "nowhere.pem", ""}, false}), IOException);
}

TEST(Tcp, AnAbsentOrSenselessOtherEndShowsAsClosed)
{
    std::uint16_t freed = 0;
    {
        const TcpListener listener(0);
        freed = listener.Port();
        EXPECT_THROW(TcpListener{freed}, IOException);
    }
    const auto nobody = ConnectTcp("127.0.0.1", freed);
    EXPECT_TRUE(Until([&] { return !nobody->Receive() && nobody->IsClosed(); }));

    // A sealed end speaks to a plain one: the first bytes read as an absurd length.
    const Certificate certificate;
    Ends ends(certificate.Server(false), certificate.Member(true));
    EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1}), Bytes{});
    EXPECT_TRUE(ends.there->IsClosed());
}
