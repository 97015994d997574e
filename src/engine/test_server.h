/*
 * Serves canned byte strings over a real loopback socket to whatever network code a test drives.
 * The constructor binds and listens before it starts the thread, so url can be called at once; Run
 * then takes the connections in turn on that thread. The last request passes to the test's thread
 * under mLock, while the answers are set before the thread starts and just read afterwards.
 */
#pragma once
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace cr {

/// Answers one connection after the other on loopback. "/name" finds the answer; the request is kept.
class TestServer {
public:
    explicit TestServer(std::map<std::string, std::string> answers) : mAnswers(std::move(answers)) {
        mSocket = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in a{};
        a.sin_family = AF_INET;
        a.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof a;
        // The port is still 0 here, so the system picks a free one, and getsockname reads it back
        // for url.
        EXPECT_EQ(bind(mSocket, reinterpret_cast<sockaddr*>(&a), size), 0);
        listen(mSocket, 8);
        getsockname(mSocket, reinterpret_cast<sockaddr*>(&a), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(a.sin_port));
        mThread = std::thread([this] { Run(); });
    }
    ~TestServer() {
        // This wakes the accept in which Run waits, and its failure ends the loop. The socket is
        // closed after the join, when the thread no longer uses it.
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }
    std::string GetRequest() {  ///< the last one
        std::lock_guard lock(mLock);
        return mRequest;
    }
    std::string url;

private:
    void Run() {
        for (int c; (c = accept(mSocket, nullptr, nullptr)) >= 0; close(c)) {
            std::string in;
            char part[4096];
            size_t whole = std::string::npos;
            while (in.size() < whole) {
                ssize_t n = read(c, part, sizeof part);
                if (n <= 0) break;
                in.append(part, n);
                size_t body = in.find("\r\n\r\n"), length = in.find("Content-Length: ");
                // Until the blank line is in, the end is unknown. A head of 100 bytes before it
                // and a length of 10 make 114.
                if (body != in.npos) whole = body + 4 + (length < body ? std::stoul(in.substr(length + 16)) : 0);
            }
            {
                std::lock_guard lock(mLock);
                mRequest = in;
            }
            if (in.empty()) continue;  // the caller is gone already
            auto i = mAnswers.find(in.substr(0, in.find(' ', 5)).substr(in.find('/')));
            if (i == mAnswers.end()) {  // silence, until the caller gives up
                while (read(c, part, sizeof part) > 0) {
                }
                continue;
            }
            // The answer goes out as it stands, so it holds its own status line and headers.
            for (size_t sent = 0; sent < i->second.size();) {
                ssize_t n = send(c, i->second.data() + sent, i->second.size() - sent, MSG_NOSIGNAL);
                if (n <= 0) break;
                sent += n;
            }
        }
    }
    std::map<std::string, std::string> mAnswers;
    std::mutex mLock;
    std::string mRequest;
    int mSocket;
    std::thread mThread;
};

}  // namespace cr
