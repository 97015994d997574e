/*
 * Tests the WebSocket client and the HTTP client against small servers on the loopback address.
 * Certificates are made in memory, and those to be trusted are written to a temporary file that
 * SSL_CERT_FILE names. That variable has to be set before a client connects, since a secure socket
 * loads its roots when it is built. The TLS servers run on threads of their own while the test's
 * thread drives the client.
 */
#include "net/web_socket_client.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <future>
#include <thread>

#include "engine/http.h"
#include "engine/slow_look_up.h"
#include "engine/test_server.h"
#include "engine/testing.h"

namespace cr {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

/// A certificate for one name, signed by itself, and its key; both PEM.
std::pair<std::string, std::string> MakeCertificate(const char* name) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* cert = X509_new();
    // Versions count from 0, so 2 means X.509 v3, which extensions need.
    X509_set_version(cert, 2);
    // Valid from a minute ago until an hour from now.
    X509_gmtime_adj(X509_getm_notBefore(cert), -60);
    X509_gmtime_adj(X509_getm_notAfter(cert), 3600);
    X509_set_pubkey(cert, key);
    X509_NAME* subject = X509_get_subject_name(cert);
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    // Issuer and subject are the same, so the certificate can itself be listed as a trusted root.
    X509_set_issuer_name(cert, subject);
    X509_EXTENSION* names =
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, fmt::format("DNS:{}", name).c_str());
    X509_add_ext(cert, names, -1);
    // Signing comes last because the signature covers everything set above.
    X509_sign(cert, key, EVP_sha256());
    auto text = [](auto write) {
        BIO* out = BIO_new(BIO_s_mem());
        write(out);
        char* data = nullptr;
        const long size = BIO_get_mem_data(out, &data);
        // The bytes belong to the BIO, so they are copied before it is freed.
        std::string s(data, static_cast<size_t>(size));
        BIO_free(out);
        return s;
    };
    auto pair =
        std::pair(text([&](BIO* out) { PEM_write_bio_X509(out, cert); }),
                  text([&](BIO* out) { PEM_write_bio_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr); }));
    X509_EXTENSION_free(names);
    X509_free(cert);
    EVP_PKEY_free(key);
    return pair;
}

/// What a server with this certificate hears from the client; nothing when the client refuses it.
std::string Hear(const std::pair<std::string, std::string>& certificate) {
    asio::io_context io;
    // Port 0 lets the system pick a free one. The acceptor listens from here on, so the client may
    // connect before accept is called.
    tcp::acceptor acceptor(io, {asio::ip::address_v4::loopback(), 0});
    auto heard = std::async(std::launch::async, [&] {
        asio::ssl::context tls(asio::ssl::context::tls_server);
        tls.use_certificate_chain(asio::buffer(certificate.first));
        tls.use_private_key(asio::buffer(certificate.second), asio::ssl::context::pem);
        beast::websocket::stream<beast::ssl_stream<tcp::socket>> web(acceptor.accept(), tls);
        boost::system::error_code e;
        web.next_layer().handshake(asio::ssl::stream_base::server, e);
        if (!e) web.accept(e);
        beast::flat_buffer message;
        // After a refused handshake this is skipped, the buffer stays empty, and the result is an
        // empty text.
        if (!e) web.read(message, e);
        return beast::buffers_to_string(message.data());
    });
    auto client = WebSocketClient::Connect(
        *WebAddress::Parse(fmt::format("wss://localhost:{}/game", acceptor.local_endpoint().port())),
        [](std::string) {});
    // Send answers false until the socket is open, so it is tried until it succeeds once. The loop
    // ends with the server's thread, which also finishes when the client refuses.
    for (bool sent = false; heard.wait_for(std::chrono::seconds(0)) != std::future_status::ready;) {
        sent = sent || client->Send("hello");
        std::this_thread::yield();
    }
    client->Close();
    return heard.get();
}

TEST(WebSocketClient, TrustsOnlyTheServerItAskedFor) {
    LogLines log;
    TemporaryFolder folder;
    const auto good = MakeCertificate("localhost"), other = MakeCertificate("other.example.com");
    // Both are trusted here, so the second one can only be refused for its name.
    folder.Write("trusted.pem", good.first + other.first);
    setenv("SSL_CERT_FILE", (folder / "trusted.pem").c_str(), 1);
    EXPECT_EQ(Hear(good), "hello");
    EXPECT_EQ(Hear(other), "");
    // The name is right, but this certificate has a new key and is not in the file.
    EXPECT_EQ(Hear(MakeCertificate("localhost")), "");  // nobody vouches for this one
    unsetenv("SSL_CERT_FILE");
    WebSocketClient::StopAll();
}

TEST(SecureHttp, WhatBeganEncryptedStaysSo) {
    TemporaryFolder folder;
    const auto certificate = MakeCertificate("localhost");
    folder.Write("trusted.pem", certificate.first);
    setenv("SSL_CERT_FILE", (folder / "trusted.pem").c_str(), 1);
    // An unencrypted server that could answer the second redirect; its request record must stay
    // empty.
    TestServer open({{"/there", std::string("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n")}});
    asio::io_context io;
    tcp::acceptor acceptor(io, {asio::ip::address_v4::loopback(), 0});
    auto answer = [&](const std::string& status, const std::string& location) {
        asio::ssl::context tls(asio::ssl::context::tls_server);
        tls.use_certificate_chain(asio::buffer(certificate.first));
        tls.use_private_key(asio::buffer(certificate.second), asio::ssl::context::pem);
        beast::ssl_stream<tcp::socket> link(acceptor.accept(), tls);
        link.handshake(asio::ssl::stream_base::server);
        std::string request;
        asio::read_until(link, asio::dynamic_buffer(request), "\r\n\r\n");
        asio::write(link, asio::buffer(fmt::format("HTTP/1.1 {}\r\nLocation: {}\r\nContent-Length: 0\r\n"
                                                   "Connection: close\r\n\r\n",
                                                   status, location)));
    };
    Http http;
    // A scheme's case does not matter, so capitals must count as encrypted too.
    for (const char* scheme : {"https", "HTTPS"}) {
        auto server = std::async(std::launch::async, [&] {
            // Each answer accepts a connection of its own, because the one before was announced as
            // closing.
            answer("302 Found", "/next");  // this one is followed
            answer("307 Temporary Redirect", open.url + "/there");
        });
        auto r = http.Send({fmt::format("{}://localhost:{}/", scheme, acceptor.local_endpoint().port())});
        while (!r->IsDone()) http.Frame();
        // Rethrows what failed on the server's thread.
        server.get();
        EXPECT_FALSE(r->IsOk());
        // The status is that of the redirect itself, which shows that it was not followed.
        EXPECT_EQ(r->GetStatus(), 307) << r->GetError();
        EXPECT_EQ(open.GetRequest(), "");
    }
    unsetenv("SSL_CERT_FILE");
}

TEST(WebSocketClient, QuittingDoesNotWaitForALookUp) {
    auto client = WebSocketClient::Connect(*WebAddress::Parse("ws://slow.test/"), [](std::string) {});
    std::weak_ptr<WebSocketClient> left = client;
    SlowLookUp::WaitForBegin();
    // From here the pending look-up's callback is what holds the socket. StopAll has to make it
    // let go while the name is still being looked up.
    client = nullptr;
    WebSocketClient::StopAll();
    EXPECT_TRUE(left.expired());
    EXPECT_TRUE(SlowLookUp::End());
}

}  // namespace
}  // namespace cr
