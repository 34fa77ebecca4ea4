/*
 * Sends http requests through libcurl on a thread of its own and brings the replies back to the
 * main thread. Send wraps a request in an Exchange, which the waiting task and the network thread
 * share. The thread fills in its reply, then Deliver posts it to the main thread's queue, where
 * the task is resumed. Until that post the reply belongs to the network thread, afterwards to the
 * main thread; only `givenUp` is used by both at once, and so it is atomic.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include "engine/core/FrameLoop.h"

namespace Engine {

HttpRequest& HttpRequest::Header(std::string line) {
    headers.push_back(std::move(line));
    return *this;
}

HttpRequest& HttpRequest::Body(std::string bytes, const std::string& contentType) {
    body = std::move(bytes);
    return Header("Content-Type: " + contentType);
}

HttpRequest& HttpRequest::Field(std::string_view name, std::string_view value) {
    // Only the first field sets the form's content type; later ones find a body and are joined to
    // it with "&".
    if (!body) Body("", "application/x-www-form-urlencoded");
    *body += (body->empty() ? "" : "&") + UrlEncode(name) + "=" + UrlEncode(value);
    return *this;
}

HttpRequest& HttpRequest::Timeout(double seconds) {
    timeout = seconds;
    return *this;
}

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    // Unsigned, because std::isalnum must not get a negative value, and so that the shift gives
    // the high digit: '&' is 0x26 and becomes "%26".
    for (unsigned char c : text) {
        if (std::isalnum(c) || std::string_view("-._~").find(c) != std::string_view::npos) {
            encoded += static_cast<char>(c);
        } else {
            constexpr const char* kDigits = "0123456789ABCDEF";
            encoded += {'%', kDigits[c >> 4], kDigits[c & 15]};
        }
    }
    return encoded;
}
std::string UrlDecode(std::string_view text) {
    int size = 0;
    const std::unique_ptr<char, decltype(&curl_free)> plain(
        curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &size), curl_free);
    return text.empty() || !plain ? std::string() : std::string(plain.get(), size);
}

struct Http::Exchange {
    explicit Exchange(HttpRequest request) : request(std::move(request)) {}

    HttpRequest request;
    HttpReply reply;
    std::atomic<bool> givenUp = false;

    // Main thread only.
    bool done = false;
    TaskPromise* waiter = nullptr;
};

Task<HttpReply> Http::Await(std::shared_ptr<Exchange> exchange) {
    // Lives in the task's frame, so its destructor runs when the task is ended while it waits,
    // too. It then takes back the pointer to the task and tells the network thread to stop.
    struct Reply {
        Exchange& exchange;
        ~Reply() {
            exchange.waiter = nullptr;
            exchange.givenUp = true;
        }
        // A reply that is already there must not suspend the task, since Deliver resumes only
        // once.
        bool await_ready() const { return exchange.done; }
        void await_suspend(std::coroutine_handle<Task<HttpReply>::promise_type> task) {
            exchange.waiter = &task.promise();
        }
        HttpReply await_resume() { return std::move(exchange.reply); }
    };
    Reply reply{*exchange};
    co_return co_await reply;
}

void Http::Deliver(std::shared_ptr<Exchange> exchange, MainThreadQueue& queue) {
    queue.Post([exchange = std::move(exchange)] {
        exchange->done = true;
        if (exchange->waiter) exchange->waiter->Resume();
    });
}

class Http::Network {
public:
    explicit Network(MainThreadQueue& replies)
        : _replies(replies), _transfers(curl_multi_init()), _thread([this] { Run(); }) {}
    ~Network() {
        // Set before the wakeup, or the thread could go back to polling. The handle may be cleaned
        // up only after the join, as the thread uses it to the end.
        _stopping = true;
        curl_multi_wakeup(_transfers);
        _thread.join();
        curl_multi_cleanup(_transfers);
    }

    void Send(std::shared_ptr<Exchange> exchange) {
        {
            std::scoped_lock hold(_lock);
            _new.push_back(std::move(exchange));
        }
        curl_multi_wakeup(_transfers);
    }

private:
    struct Transfer {
        std::shared_ptr<Exchange> exchange;
        std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{curl_easy_init(), curl_easy_cleanup};
        std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, curl_slist_free_all};
        char error[CURL_ERROR_SIZE] = "";
    };

    void Run();
    void Start(std::shared_ptr<Exchange> exchange);
    void Finish(CURL* handle, CURLcode result);

    MainThreadQueue& _replies;
    CURLM* _transfers;
    std::mutex _lock;
    std::vector<std::shared_ptr<Exchange>> _new;
    std::map<CURL*, std::unique_ptr<Transfer>> _running;
    std::atomic<bool> _stopping = false;
    // Last, so that the lock, the lists and the flag exist before the thread starts to use them.
    std::thread _thread;
};

void Http::Network::Run() {
    while (!_stopping) {
        // Taken out under the lock but started outside it, so that Send does not wait for curl.
        std::vector<std::shared_ptr<Exchange>> added;
        {
            std::scoped_lock hold(_lock);
            added.swap(_new);
        }
        for (auto& exchange : added) Start(std::move(exchange));

        int running, waiting;
        curl_multi_perform(_transfers, &running);
        while (CURLMsg* message = curl_multi_info_read(_transfers, &waiting))
            if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
        // A wakeup sent before the poll begins still ends it, so a request added since the swap is
        // not left waiting.
        curl_multi_poll(_transfers, nullptr, 0, running ? 1000 : 60'000, nullptr);
    }
    for (auto& [handle, transfer] : _running) curl_multi_remove_handle(_transfers, handle);
}

void Http::Network::Start(std::shared_ptr<Exchange> exchange) {
    auto transfer = std::make_unique<Transfer>();
    const HttpRequest& request = exchange->request;
    CURL* handle = transfer->handle.get();
    // Curl keeps the pointers to the body, the header list and the error buffer, so the transfer
    // and its exchange must outlive the handle's use. A timeout of 0.05 becomes 50 ms and 0 means
    // no limit; then only 60 seconds at under one byte per second end the transfer.
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };

    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, static_cast<long>(request.maxRedirects));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_ERRORBUFFER, transfer->error);
    set(CURLOPT_CONNECTTIMEOUT, 20L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, 60L);
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
    // The size is given apart from the data, so that zero bytes in the body are sent as well.
    if (request.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
        set(CURLOPT_POSTFIELDS, request.body->data());
    }
    for (auto& header : request.headers) {
        if (header.find_first_of("\r\n") != header.npos) continue;  // would begin another header
        // Appending returns the head of the list, usually the same pointer. Without the release,
        // reset would free the list it is about to keep.
        curl_slist* longer = curl_slist_append(transfer->headers.get(), header.c_str());
        transfer->headers.release();
        transfer->headers.reset(longer);
    }
    set(CURLOPT_HTTPHEADER, transfer->headers.get());

    set(CURLOPT_WRITEDATA, exchange.get());
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* to) -> size_t {
            auto& exchange = *static_cast<Exchange*>(to);
            // Returning less than `size` makes curl end the transfer. The error is set first, and
            // Finish keeps it in place of curl's own.
            if (exchange.reply.body.size() + size > exchange.request.maxReply) {
                exchange.reply.error = "The reply is too large";
                return 0;
            }
            exchange.reply.body.append(data, size);
            return size;
        });
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, exchange.get());
    set(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* from, curl_off_t size, curl_off_t got, curl_off_t, curl_off_t) -> int {
            auto& exchange = *static_cast<Exchange*>(from);
            // The size is 0 as long as it is not known.
            if (exchange.request.progress && size > 0)
                *exchange.request.progress = static_cast<float>(got) / static_cast<float>(size);
            // Anything but 0 ends the transfer, which is how a task that is gone stops its
            // download.
            return exchange.givenUp;
        });

    transfer->exchange = std::move(exchange);
    _running[handle] = std::move(transfer);
    curl_multi_add_handle(_transfers, handle);
}

void Http::Network::Finish(CURL* handle, CURLcode result) {
    curl_multi_remove_handle(_transfers, handle);
    // Held here to the end of the method, because the status and the error text are still read
    // from it.
    auto transfer = std::move(_running.extract(handle).mapped());
    HttpReply& reply = transfer->exchange->reply;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    if (result != CURLE_OK && reply.error.empty())
        reply.error = *transfer->error ? transfer->error : curl_easy_strerror(result);
    // Comes last: from here on the main thread may move the reply away.
    Deliver(std::move(transfer->exchange), _replies);
}

// Defined here, where Network is a complete type, as the pointer to it needs for its deletion.
Http::Http() = default;
Http::~Http() = default;

Task<HttpReply> Http::Send(HttpRequest request) {
    auto exchange = std::make_shared<Exchange>(std::move(request));
    if (auto answer = standIn ? standIn(exchange->request) : std::nullopt) {
        exchange->reply = std::move(*answer);
        Deliver(exchange, Loop().posted);
    } else {
        if (!_network) _network = std::make_unique<Network>(Loop().posted);
        _network->Send(exchange);
    }
    return Await(std::move(exchange));
}

}  // namespace Engine
