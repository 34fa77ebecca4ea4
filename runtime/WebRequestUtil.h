#pragma once

#include <nlohmann/json.hpp>

#include "engine/net/Http.h"

namespace Orvex::Utils::WebRequestUtil {

// What comes from there, whatever its status says; often nothing after a failure.
inline Task<std::string> GetAsync(Http& http, std::string url) {
    HttpReply reply = co_await http.Send(HttpRequest(std::move(url)));
    co_return std::move(reply.body);
}

// The same, read as JSON into a value; raises what is wrong with it.
template <class T>
Task<T> GetAndDeserialize(Http& http, std::string url) {
    const std::string text = co_await GetAsync(http, std::move(url));
    co_return nlohmann::json::parse(text).template get<T>();
}

}  // namespace Orvex::Utils::WebRequestUtil
