#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {

class MainThreadQueue;

// A GET, or with a body a POST: `HttpRequest(url).Header("Accept: text/plain").Field("name", name)`.
class HttpRequest {
public:
    HttpRequest(std::string url) : url(std::move(url)) {}

    HttpRequest& Header(std::string line);
    HttpRequest& Body(std::string bytes, const std::string& contentType);
    // Adds to a form.
    HttpRequest& Field(std::string_view name, std::string_view value);
    HttpRequest& Timeout(double seconds);

    std::string url;
    std::vector<std::string> headers;
    std::optional<std::string> body;
    double timeout = 0;  // seconds for the whole exchange; 0: as long as data arrives
    size_t maxReply = 256 << 20;
    int maxRedirects = 10;
    std::shared_ptr<std::atomic<float>> progress{};  // of the reply, from 0 to 1, for whoever wants to know
};

struct HttpReply {
    int status = 0;
    std::string body{};
    std::string error{};  // why no whole reply came

    bool NetworkError() const { return !error.empty(); }
    bool Success() const { return !NetworkError() && status >= 200 && status < 300; }
};

// Text as a part of an address or form.
std::string UrlEncode(std::string_view text);
std::string UrlDecode(std::string_view text);

// Speaks http and https, on a thread of its own.
class Http : public Service {
public:
    Http();
    ~Http() override;

    // The answer comes with a later frame, to tasks that await it or to those that look at Done(). It is
    // given up when the task that awaits it ends.
    Task<HttpReply> Send(HttpRequest request);

    // Answers in place of the network; a request for which it gives none goes out.
    std::function<std::optional<HttpReply>(const HttpRequest&)> standIn;

private:
    struct Exchange;
    class Network;
    static Task<HttpReply> Await(std::shared_ptr<Exchange> exchange);
    static void Deliver(std::shared_ptr<Exchange> exchange, MainThreadQueue& queue);

    std::unique_ptr<Network> _network;
};

}  // namespace Engine
