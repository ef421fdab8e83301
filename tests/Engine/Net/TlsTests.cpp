#include <boost/asio/ssl.hpp>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include "Base/Files.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/WebSocket.h"
#include "Loopback.h"
#include "TestSupport.h"

using namespace Tornik;
using namespace Tornik::Tests;

namespace
{
// A key and a certificate that vouches for itself, both in one file.
void MakeCertificate(const std::string& path, const char* name)
{
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509_set_version(certificate.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* subject = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), subject);
    const std::string names = std::string("DNS:") + name;
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str());
    X509_add_ext(certificate.get(), extension, -1);
    X509_EXTENSION_free(extension);
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    FILE* file = std::fopen(path.c_str(), "w");
    PEM_write_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    PEM_write_X509(file, certificate.get());
    std::fclose(file);
}

// What this program trusts is read once, by its first request with TLS: so it is there before any test.
struct Trust : testing::Environment
{
    void SetUp() override
    {
        MakeCertificate(Folder.File("trusted.pem"), "localhost");
        MakeCertificate(Folder.File("stranger.pem"), "localhost");
        setenv("SSL_CERT_FILE", Folder.File("trusted.pem").c_str(), 1);
    }

    const TemporaryFolder Folder;
};
const auto* const s_trust = static_cast<Trust*>(testing::AddGlobalTestEnvironment(new Trust));

Server::Serve Secured(const std::string& certificate)
{
    const auto context = std::make_shared<net::ssl::context>(net::ssl::context::tls_server);
    context->use_certificate_file(certificate, net::ssl::context::pem);
    context->use_private_key_file(certificate, net::ssl::context::pem);
    return [context](tcp::socket& caller)
    {
        net::ssl::stream<tcp::socket&> stream(caller, *context);
        stream.handshake(net::ssl::stream_base::server);
        std::string request;
        net::read_until(stream, net::dynamic_buffer(request), "\r\n\r\n");
        net::write(stream, net::buffer(std::string("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\nsecret")));
    };
}
}

TEST(Tls, OnlyATrustedCertificateOfTheRightNameWillDo)
{
    const Server trusted(Secured(s_trust->Folder.File("trusted.pem")));
    const Server stranger(Secured(s_trust->Folder.File("stranger.pem")));

    const auto answer = Http::Send({.Url = trusted.Address("https", "localhost")});
    const auto error = ErrorOf(answer);
    ASSERT_FALSE(error) << error->what();
    EXPECT_EQ(answer.Result().Body, "secret");
    for (const std::string& address : {trusted.Address("https"), stranger.Address("https", "localhost")})
        EXPECT_EQ(ErrorOf(Http::Send({.Url = address}))->What, NetError::Kind::Certificate) << address;

    // A web socket asks the same of its server, though this one then doesn't want to talk.
    WebSocket socket;
    EXPECT_EQ(ErrorOf(socket.Connect({.Url = trusted.Address("wss", "localhost")}))->Status, 200);
    EXPECT_EQ(ErrorOf(socket.Connect({.Url = stranger.Address("wss", "localhost")}))->What,
              NetError::Kind::Certificate);
}
