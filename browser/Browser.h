#pragma once

#include <cstdint>
#include <functional>
#include <string>

// One page of a real browser, drawn into memory. Everything is called and calls back on the thread of Step.
class Browser {
public:
    struct Answer {
        int status = 200;  // 0 when nobody answers
        std::string type = "text/html", body;
    };
    struct Host {
        std::string language;  // "de-DE": what pages are told of the player
        // Whatever a page fetches. Nothing else reaches a network.
        std::function<void(const std::string& address, std::function<void(Answer)>)> fetch;
        std::function<void(const uint8_t* bgra, int width, int height, int stride)> drawn;
        std::function<void(const std::string& json)> said;     // [origin, message]
        std::function<void(const std::string& address)> left;  // a link to elsewhere
        std::function<void()> finished;                        // and there is something to see
        // The page, or the browser under it.
        std::function<void(int code, const std::string& why)> failed;
    };

    virtual ~Browser() = default;
    virtual void Load(const std::string& address) = 0;
    virtual void Evaluate(const std::string& script, std::function<void(bool ok, std::string json)> then) = 0;
    // In the page's units, each of which has `scale` pixels.
    virtual void Resize(int width, int height, float scale) = 0;
    // In pixels.
    enum class Touch { Down, Move, Up };
    virtual void Finger(Touch what, int id, int x, int y) = 0;
    virtual void Wheel(int x, int y, double right, double down) = 0;
    virtual void Key(uint32_t symbol) = 0;  // down and up, numbered as X does
    virtual void Type(const std::string& text) = 0;
    virtual void Step() = 0;  // never waits
};

// Null when there is no browser.
extern "C" Browser* OpenBrowser(Browser::Host host);
