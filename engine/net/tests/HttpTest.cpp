/*
 * Runs the http client against a small server on the local machine, which has a thread of its own.
 * A request goes from the test through the client's network thread to the server, and its reply
 * reaches the test only while the frame loop is stepped, which Await does until the task is done.
 * Checked are the bytes sent, the difference between a bad status and no reply, tasks that end
 * early, and answers given in place of the network.
 */
#include "engine/net/Http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/FrameLoop.h"

namespace Engine {

// Answers by path: "/echo" with the request as it came, "/big" with 2000 bytes, "/missing" with 404,
// "/to-file" with a redirect to a file, "/silent" never.
class Server {
public:
    Server() {
        // The port stays 0, so the system picks a free one, and getsockname tells which. The
        // thread starts only when the socket listens and the address is known.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        listen(_socket, 8);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        _thread = std::thread([this] { Run(); });
    }
    ~Server() {
        // Makes the waiting accept fail, which ends the thread's loop. The socket is closed after
        // the join, so that its number is not reused while the thread still has it.
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        close(_socket);
    }
    std::string url;

private:
    void Run() {
        std::vector<int> silent;
        for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0;) {
            std::string request;
            char part[4096];
            size_t length = 0, end = std::string::npos;
            // A request may come in several parts: reads on to the blank line, then until the
            // announced body is there. `continue` goes to the condition below, which asks for
            // more.
            do {
                ssize_t got = read(client, part, sizeof part);
                if (got <= 0) break;
                request.append(part, got);
                if (end = request.find("\r\n\r\n"); end == request.npos) continue;
                auto field = request.find("Content-Length: ");
                // 4 for the blank line's "\r\n\r\n", and 16 for the length of "Content-Length: ".
                length = end + 4 + (field == request.npos ? 0 : std::stoul(request.substr(field + 16)));
            } while (end == request.npos || request.size() < length);

            // The path must begin right behind the first space: in "GET /big" both sides are 4.
            auto is = [&](const char* path) { return request.find(path) == request.find(' ') + 1; };
            std::string status = "200 OK", body = request;
            if (is("/silent")) {
                // Kept open until the server ends, since closing it would give the client an error
                // at once in place of silence.
                silent.push_back(client);
                continue;
            }
            if (is("/big")) body = std::string(2000, 'x');
            if (is("/missing")) status = "404 Not Found", body = "nothing here";
            if (is("/to-file")) status = "302 Found\r\nLocation: file:///etc/hostname";
            std::string reply = "HTTP/1.1 " + status +
                                "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
                                "\r\n\r\n" + body;
            (void)!write(client, reply.data(), reply.size());
            close(client);
        }
        for (int client : silent) close(client);
    }
    int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

class HttpTest : public testing::Test {
protected:
    HttpReply Await(HttpRequest request) {
        Task<HttpReply> reply = http.Send(std::move(request));
        // Has no limit of its own, so a request to "/silent" needs a timeout here.
        while (!reply.Done()) {
            loop.Step(0.01);
            std::this_thread::yield();
        }
        return reply.Take();
    }

    Server server;
    FrameLoop loop;
    Container scope{loop};
    // Registers the service first, then gets it; the comma keeps this order.
    Http& http = (scope.Single<Http>(), scope.Get<Http>());
};

TEST_F(HttpTest, SendsWhatWasAskedFor) {
    // The second header holds a line break and must be left out whole.
    HttpReply get = Await(
        HttpRequest(server.url + "/echo?a=1").Header("Accept: text/plain").Header("X: 1\r\nInjected: 2"));
    EXPECT_TRUE(get.Success());
    EXPECT_EQ(get.status, 200);
    EXPECT_EQ(get.body.find("GET /echo?a=1 HTTP/1.1\r\n"), 0u);
    EXPECT_NE(get.body.find("\r\nAccept: text/plain\r\n"), std::string::npos);
    EXPECT_EQ(get.body.find("Injected"), std::string::npos);

    HttpReply post =
        Await(HttpRequest(server.url + "/echo").Body(std::string("a\0b", 3), "application/json"));
    EXPECT_EQ(post.body.find("POST /echo"), 0u);
    EXPECT_NE(post.body.find("Content-Type: application/json\r\n"), std::string::npos);
    // The last 7 bytes are the 4 of the blank line and the 3 of the body, with the zero in the
    // middle.
    EXPECT_EQ(post.body.substr(post.body.size() - 7), std::string("\r\n\r\na\0b", 7));

    HttpReply form = Await(HttpRequest(server.url + "/echo").Field("user", "a&b=\u00fc").Field("empty", ""));
    EXPECT_NE(form.body.find("\r\n\r\nuser=a%26b%3D%C3%BC&empty="), std::string::npos);
}

TEST_F(HttpTest, TellsFailuresApart) {
    // A 404 is a whole reply: no network error, but no success either, and its body is kept.
    HttpReply missing = Await({server.url + "/missing"});
    EXPECT_FALSE(missing.NetworkError());
    EXPECT_FALSE(missing.Success());
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.body, "nothing here");

    HttpRequest big(server.url + "/big");
    // A reply of exactly the limit passes, and one byte less in the limit refuses it.
    big.maxReply = 2000;
    EXPECT_TRUE(Await(big).Success());
    big.maxReply = 1999;
    // In turn: too large, too slow, a redirect to a file, a file itself, a port where no one is
    // expected to listen, and no address.
    HttpRequest broken[] = {big,
                            HttpRequest(server.url + "/silent").Timeout(0.05),
                            {server.url + "/to-file"},
                            {"file:///etc/hostname"},
                            {"http://127.0.0.1:1/"},
                            {""}};
    for (auto& request : broken) EXPECT_TRUE(Await(request).NetworkError()) << request.url;
}

struct Screen : Owner {
    Task<> Load(Http& http, std::string url, bool& ended) {
        co_await http.Send({std::move(url)});
        ended = true;
    }
};

TEST_F(HttpTest, EndsWithWhoeverWaits) {
    bool ended = false;
    auto screen = std::make_unique<Screen>();
    screen->Load(http, server.url + "/silent", ended);
    screen->Load(http, server.url + "/echo", ended);
    // Both tasks end here, before a frame has passed. The Await below then steps the loop while
    // the second one's reply may come in, and that must not resume a task that is gone.
    screen.reset();
    EXPECT_TRUE(Await({server.url + "/echo"}).Success());
    EXPECT_FALSE(ended);
}

TEST_F(HttpTest, StandInAnswersInALaterFrame) {
    http.standIn = [&](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.url == "https://pictures/1") return HttpReply{200, "picture"};
        return {};
    };
    Screen screen;
    bool ended = false;
    screen.Load(http, "https://pictures/1", ended);
    // Even an answer that is known at once waits for the next step.
    EXPECT_FALSE(ended);
    loop.Step(0.01);
    EXPECT_TRUE(ended);
    EXPECT_EQ(Await({server.url + "/missing"}).status, 404);
}

}  // namespace Engine
