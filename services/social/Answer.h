#pragma once

#include <optional>
#include <string>

namespace google::protobuf {
class Message;
}

namespace Orvex {

// Why something didn't come.
struct Failure {
    std::string text;     // for the log
    bool isLost = false;  // neither done nor refused, as far as anybody knows
};

// What was asked for, or why it didn't come.
template <class T>
class Answer {
public:
    Answer() : _failure{"Never asked", true} {}
    Answer(T value) : _value(std::move(value)) {}
    Answer(Failure failure) : _failure(std::move(failure)) {}

    explicit operator bool() const { return _value.has_value(); }
    const T& operator*() const { return *_value; }
    const T* operator->() const { return &*_value; }
    const std::string& Error() const { return _failure.text; }
    bool IsLost() const { return _failure.isLost; }
    const Failure& Why() const { return _failure; }

private:
    std::optional<T> _value;
    Failure _failure;
};

// The name of a reply's result; empty for SUCCESS.
std::string RefusalOf(const google::protobuf::Message& reply);

// A refusal is a failure as well, with the result's name behind the text:
//   co_return Accepted(co_await _social->GetMyProfile(), "Failed to get profile with result: ");
template <class T>
Answer<T> Accepted(Answer<T> answer, const std::string& failure) {
    const std::string refusal = answer ? RefusalOf(*answer) : "";
    return refusal.empty() ? std::move(answer) : Answer<T>(Failure{failure + refusal});
}

}  // namespace Orvex
