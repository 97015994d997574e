// The clients of all tests here, in one place: what they are made of takes long to compile.
#include <boost/asio.hpp>
#include <boost/beast.hpp>

#include "standin/stand_in_test.h"

namespace cr::standin {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

// Opens a connection of its own for each ask and blocks until the answer is whole. Network errors
// are thrown. 11 is how Beast writes HTTP/1.1.
HttpReply AskHttp(uint16_t port, bool isPost, const std::string& target, const std::string& body, const char* cmd) {
    asio::io_context io;
    tcp::socket socket(io);
    socket.connect({asio::ip::address_v4::loopback(), port});
    http::request<http::string_body> ask(isPost ? http::verb::post : http::verb::get, target, 11, body);
    ask.set("cmd", cmd);
    ask.set("sessionID", "7");
    // Sets the length from the body, so it comes after the body and before writing.
    ask.prepare_payload();
    http::write(socket, ask);
    beast::flat_buffer buffer;
    http::response<http::string_body> answer;
    http::read(socket, buffer, answer);
    HttpReply reply{static_cast<int>(answer.result_int()), answer.body(), {}};
    for (auto& field : answer) reply.headers.emplace_back(field.name_string(), field.value());
    return reply;
}

// Boost's types stay in here, behind a pointer. io comes first because web is built on it and must
// be gone before it.
struct Client::Link {
    asio::io_context io;
    beast::websocket::stream<tcp::socket> web{io};
};

Client::Client(uint16_t port, const char* path) : link(std::make_unique<Link>()) {
    boost::system::error_code e;
    beast::get_lowest_layer(link->web).connect({asio::ip::address_v4::loopback(), port});
    beast::get_lowest_layer(link->web).set_option(tcp::no_delay(true));
    link->web.binary(true);
    // A refused handshake ends up in error, while a failed connect throws.
    link->web.handshake("localhost", path, e);
    error = e.failed();
}

// Defined here, where Link is complete, as unique_ptr needs to delete it.
Client::~Client() = default;

void Client::Send(eMsgId id, const google::protobuf::Message& message, uint32_t session) {
    link->web.write(asio::buffer(MakeFrame(id, *Encode(message), session)));
}

// Blocks for one message. Numbers come high byte first: 01 2C is 300. Less than the 12 bytes of
// the head gives an empty frame; error tells whether the link failed.
Frame Client::Next() {
    beast::flat_buffer b;
    boost::system::error_code e;
    link->web.read(b, e);
    error = e.failed();
    const std::string bytes = beast::buffers_to_string(b.data());
    if (error || bytes.size() < 12) return {};
    // Through uint8_t first, or a signed char from 0x80 up would fill the upper bits.
    auto at = [&](int i) { return static_cast<uint32_t>(static_cast<uint8_t>(bytes[i])); };
    return {static_cast<eMsgId>(at(0) << 8 | at(1)), at(8) << 24 | at(9) << 16 | at(10) << 8 | at(11),
            static_cast<uint16_t>(at(6) << 8 | at(7)), bytes.substr(12)};
}

}  // namespace cr::standin
