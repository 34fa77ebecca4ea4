/*
 * Shows web pages as part of the game's interface, with a browser that is loaded from a shared
 * library at the first Load. BrowserWebView owns the browser and steps it on each update, fetches
 * what it asks for through the game's own Http, and turns its callbacks into the WebView events.
 * Its child WebSurface copies the drawn frames into a texture and passes touches, wheel and keys
 * the other way. The browser has to be opened before the surface can size it, and it only moves on
 * while OnUpdate runs.
 */
#include "standins/web/WebViews.h"

#include <dlfcn.h>

#include <nlohmann/json.hpp>
#include <thread>

#include "browser/Browser.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/paint/Painter.h"
#include "engine/render/Texture.h"
#include "engine/text/Culture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

namespace Orvex::StandIns {

static const std::filesystem::path& Library() {
    // Found beside the executable, so the working directory doesn't matter.
    static const auto file =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "orvex-browser.so";
    return file;
}

static decltype(&OpenBrowser) FindBrowser() {
    // The static makes this a single attempt: a failure is remembered as null and the warning is
    // logged once. The library is never closed, so the function pointer stays valid.
    static const auto found = []() -> decltype(&OpenBrowser) {
        // RTLD_NOW makes an unresolved function fail here, where it can be reported, and not at
        // its first call.
        if (void* library = dlopen(Library().c_str(), RTLD_NOW | RTLD_LOCAL))
            return reinterpret_cast<decltype(&OpenBrowser)>(dlsym(library, "OpenBrowser"));
        Log::Warning(std::string("no web pages: ") + dlerror());
        return nullptr;
    }();
    return found;
}

// What a page shows, and what the player does to it.
class WebSurface : public Control {
public:
    // The page is laid out this many units wide whatever its size on screen; only the scale
    // changes.
    static constexpr float kPageWidth = 400;

    void Show(Browser& browser) { _browser = &browser; }
    // The pixels are copied, so the browser's buffer isn't needed after the call.
    void OnDrawn(const uint8_t* bgra, int width, int height, int stride) {
        Image image({width, height});
        for (int y = 0; y < height; ++y) {
            // Rows are found by stride, as it may be larger than four bytes times the width.
            const auto* from = reinterpret_cast<const uint32_t*>(bgra + size_t(y) * size_t(stride));
            auto* to = reinterpret_cast<uint32_t*>(image.At(0, y));
            // Swaps red and blue and makes the pixel opaque: 0x00112233 becomes 0xff332211.
            for (int x = 0; x < width; ++x)
                to[x] = 0xff000000 | (from[x] & 0xff00) | (from[x] & 0xff) << 16 | (from[x] >> 16 & 0xff);
        }
        if (_picture)
            _picture->SetImage(std::move(image));
        else
            _picture = std::make_shared<Texture>(std::move(image), Texture::Filter::Flat);
    }
    // As large as the player sees it.
    void Fit() {
        // With an area of 800 by 1200 there are 2 pixels per unit, so the page becomes 400 by 600
        // units at scale 2.
        const glm::vec2 size = Transform().WorldArea().Size();
        // Without a browser the exchange isn't reached, so the size isn't noted and the first Fit
        // after Show still resizes. PixelsPerUnit below relies on the new _size.
        if (!_browser || size == std::exchange(_size, size)) return;
        const glm::vec2 units = glm::round(size / PixelsPerUnit());
        _browser->Resize(int(units.x), int(units.y), PixelsPerUnit());
    }

    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override {
        if (_picture) painter.Picture(*_picture, PieceArea());
    }
    void OnPress(const Touch& touch) override { Pass(Browser::Touch::Down, touch); }
    void OnRelease(const Touch& touch) override { Pass(Browser::Touch::Up, touch); }
    bool TakesDrag(const Touch&) const override { return true; }
    void OnDrag(const Touch& touch) override { Pass(Browser::Touch::Move, touch); }
    bool OnWheel(glm::vec2 delta) override {
        constexpr float kStep = 60;
        // The wheel event brings no position, so the middle of the page is scrolled. The vertical
        // direction is turned round: a delta of 1 is passed on as -60.
        if (_browser) _browser->Wheel(int(_size.x / 2), int(_size.y / 2), delta.x * kStep, -delta.y * kStep);
        return _browser;
    }
    bool OnKey(const KeyEvent& key) override {
        // Only keys that edit or move are taken here. For others OnKey returns false, and text
        // comes through OnTyped.
        static constexpr std::pair<Key, uint32_t> kSymbols[] = {
            {Key::Backspace, 0xff08}, {Key::Tab, 0xff09}, {Key::Enter, 0xff0d}, {Key::Delete, 0xffff},
            {Key::Left, 0xff51},      {Key::Up, 0xff52},  {Key::Right, 0xff53}, {Key::Down, 0xff54},
            {Key::Home, 0xff50},      {Key::End, 0xff57}};
        const auto* symbol = std::ranges::find(kSymbols, key.key, &std::pair<Key, uint32_t>::first);
        if (!_browser || symbol == std::end(kSymbols)) return false;
        _browser->Key(symbol->second);
        return true;
    }
    void OnTyped(const std::string& text) override {
        if (_browser) _browser->Type(text);
    }

private:
    // The lower bound of 1 keeps the scale above zero, since Fit divides by it.
    float PixelsPerUnit() const { return std::max(_size.x, 1.f) / kPageWidth; }
    void Pass(Browser::Touch what, const Touch& touch) {
        // World y grows upwards but page y downwards, so y is counted from the upper edge. In an
        // area from (100, 50) to (500, 650), a touch at (150, 600) becomes (50, 50).
        const Rect area = Transform().WorldArea();
        if (_browser)
            _browser->Finger(what, touch.id, int(touch.position.x - area.Min().x),
                             int(area.Max().y - touch.position.y));
    }

    // Borrowed from BrowserWebView, and null until Show; each use checks it.
    Browser* _browser = nullptr;
    std::shared_ptr<Texture> _picture;
    glm::vec2 _size{0};
};

class BrowserWebView : public WebView {
public:
    void OnJoin() override {
        Host().GetOrAdd<RectTransform>().Fill();
        Host().Add<Panel>().SetStyle("screen");
        _surface = Host().Create<WebSurface>();
        _surface->Transform().Fill();
    }
    void Load(const std::string& address) override {
        // The browser is opened only once a page is wanted, and kept for later loads. If that
        // fails, the caller learns it through PageError.
        if (!_browser) Open();
        if (!_browser) return PageError.Run(0, "there is no browser");
        _browser->Load(address);
    }
    void OnUpdate() override {
        if (!_browser) return;
        _surface->Fit();
        _browser->Step();
        if (!Loop().workAtOnce) return;
        // A game that is stepped waits for the page, or it would be far ahead.
        auto answered = std::make_shared<bool>(false);
        // The script's value doesn't matter, only that an answer arrives. The flag is shared
        // because the callback may still run after the wait below has given up and returned.
        _browser->Evaluate("0", [answered](bool, const std::string&) { *answered = true; });
        // Measured in real time, so a page that hangs holds up a stepped game for about 20 seconds
        // and not for good.
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!*answered) {
            if (std::chrono::steady_clock::now() > patience)
                return PageError.Run(0, "the browser doesn't answer");
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            // The answer can only arrive while the browser is stepped, so the wait has to keep
            // doing it.
            _browser->Step();
        }
    }

protected:
    void Evaluate(const std::string& script, Evaluated then) override {
        if (_browser) _browser->Evaluate(script, std::move(then));
    }

private:
    // The browser can't pass on a failure.
    template <class F>
    static auto Guarded(F tell) {
        // Takes any arguments, so that one wrapper fits callbacks with none, one or two.
        return [tell](const auto&... what) { Log::Guard("a web page", [&] { tell(what...); }); };
    }

    void Open() {
        const auto open = FindBrowser();
        if (!open) return;
        Browser::Host host;
        host.language = Culture::Current().name;
        host.fetch = [this](const std::string& address, auto answer) { Fetch(address, std::move(answer)); };
        host.drawn = [this](const uint8_t* bgra, int width, int height, int stride) {
            _surface->OnDrawn(bgra, width, height, stride);
        };
        host.said = Guarded([this](const std::string& json) { Hear(json); });
        host.left = Guarded([this](const std::string& address) { _device->OpenUrl(address); });
        host.finished = Guarded([this] { PageFinished.Run(); });
        host.failed = Guarded([this](int code, const std::string& why) { PageError.Run(code, why); });
        _browser.reset(open(std::move(host)));
        // The library may give no browser. The surface then has none either, and Fit does nothing.
        if (_browser) _surface->Show(*_browser);
        _surface->Fit();
    }

    // Where an address leads on to is not what the page's origin promises.
    Task<> Fetch(std::string address, std::function<void(Browser::Answer)> answer) {
        static constexpr std::pair<std::string_view, const char*> kTypes[] = {{".css", "text/css"},
                                                                              {".js", "text/javascript"},
                                                                              {".json", "application/json"},
                                                                              {".svg", "image/svg+xml"},
                                                                              {".png", "image/png"}};
        HttpRequest request(address);
        request.maxRedirects = 0;
        HttpReply reply = co_await _http->Send(std::move(request));
        // Status 0 tells the browser that there was no HTTP answer at all.
        Browser::Answer page{.status = reply.NetworkError() ? 0 : reply.status,
                             .body = std::move(reply.body)};
        // The query is cut off before the ending is compared, so app.css?v=2 still counts as a
        // stylesheet. With an unlisted ending the type stays as Answer sets it.
        const std::string_view path = std::string_view(address).substr(0, address.find('?'));
        for (const auto& [ending, type] : kTypes)
            if (path.ends_with(ending)) page.type = type;
        answer(std::move(page));
    }

    void Hear(const std::string& json) {
        // The browser sends an array of origin and message. A string goes on raw; otherwise its
        // members become arguments, and those that aren't strings are dropped.
        const auto said = nlohmann::json::parse(json);
        if (said[1].is_string()) return RawMessageReceived.Run(said[0], said[1]);
        WebMessage message{.Origin = said[0]};
        for (const auto& [name, value] : said[1].items())
            if (value.is_string()) message.Arguments[name] = value;
        MessageReceived.Run(message);
    }

    Inject<Http> _http;
    Inject<Device> _device;
    Ref<WebSurface> _surface;
    // Declared last and so destroyed first, while the members that its callbacks use still exist.
    std::unique_ptr<Browser> _browser;
};

// Looks for the file only and doesn't load it, so opening a browser can still fail later.
bool WebViews::AreThere() { return std::filesystem::exists(Library()); }
WebView& WebViews::Create(Node& parent) { return parent.Create<BrowserWebView>(); }

}  // namespace Orvex::StandIns
