/*
 * Runs one WPE WebKit view without a window and passes what it does to the callbacks of
 * Browser::Host. Addresses are rewritten to a scheme of its own on the way in and back on the way
 * out, so page files are asked for through Host::fetch. Pixels come through a shared-memory
 * backend, messages through a script in a separate world. Nothing happens between calls of Step,
 * which runs the GLib main loop and with it the callbacks. Objects of WebKit reach the page
 * through a shared link that the destructor clears.
 */
#include "browser/Browser.h"

#include <wayland-server-core.h>
#include <wpe/fdo.h>
#include <wpe/unstable/fdo-shm.h>
#include <wpe/webkit.h>
#include <wpe/wpe.h>

#include <cstring>
#include <memory>
#include <utility>

namespace {

// Pages of the web stand under a scheme of ours, host and path as they were: so the browser asks us for each
// file, while origins stay apart.
constexpr const char* kScheme = "orvex://";
// Both prefixes have eight characters, which is why 8 is cut here and in Outside. Addresses with
// another scheme pass unchanged.
std::string Inside(const std::string& address) {
    return address.starts_with("https://") ? kScheme + address.substr(8) : address;
}
std::string Outside(const std::string& address) {
    return address.starts_with(kScheme) ? "https://" + address.substr(8) : address;
}
// The search starts behind the two slashes of the scheme, or it would stop at those. An address
// without a path is returned whole.
std::string OriginOf(const std::string& address) {
    return address.substr(0, address.find_first_of("/?#", 8));
}

// Runs in a world of its own, in the top page only: a page can neither see nor change it. It passes on what
// the page posts to its own window, with the origin as the browser knows it.
constexpr const char* kBridge = R"js(
window.addEventListener('message', function (event) {
    if (event.source !== window || !event.data || !event.data.toGame) return;
    window.webkit.messageHandlers.game.postMessage(
        JSON.stringify([event.origin.replace('orvex:', 'https:'), event.data.toGame]));
});
)js";

class WebKit : public Browser {
public:
    explicit WebKit(Host host) : _host(std::move(host)) {
        // Static, so the backend is loaded once in the process and later browsers reuse the
        // result, a failure included. After a failure _view stays null, which Works reports.
        static const bool ready = wpe_loader_init("libWPEBackend-fdo-1.0.so.1") && wpe_fdo_initialize_shm();
        if (!ready) return;

        // Ephemeral: cookies and caches stay in memory and go with the browser.
        WebKitWebsiteDataManager* data = webkit_website_data_manager_new_ephemeral();
        // What isn't asked of us would go through a proxy where nobody listens.
        WebKitNetworkProxySettings* nobody = webkit_network_proxy_settings_new("http://127.0.0.1:9", nullptr);
        webkit_website_data_manager_set_network_proxy_settings(data, WEBKIT_NETWORK_PROXY_MODE_CUSTOM,
                                                               nobody);
        webkit_network_proxy_settings_free(nobody);
        _context = webkit_web_context_new_with_website_data_manager(data);
        g_object_unref(data);
        // The list has to end with a null.
        const char* languages[] = {_host.language.c_str(), nullptr};
        webkit_web_context_set_preferred_languages(_context, languages);
        webkit_web_context_register_uri_scheme(
            _context, "orvex",
            [](WebKitURISchemeRequest* request, void* me) {
                // The data is a copy of the link on the heap, freed by the function below. Its
                // inner pointer is null once the page is gone, and then nothing is fetched.
                if (WebKit* page = **static_cast<Link*>(me)) page->Fetch(request);
            },
            new Link(_link), [](void* link) { delete static_cast<Link*>(link); });
        // Pages that came from https would otherwise count as insecure under the new scheme and
        // lose what WebKit grants only to secure origins.
        webkit_security_manager_register_uri_scheme_as_secure(
            webkit_web_context_get_security_manager(_context), "orvex");

        _content = webkit_user_content_manager_new();
        // Connected before the handler is registered, so that no message can come in between. The
        // detail after the colons has to be the handler's name.
        g_signal_connect(_content, "script-message-received::game",
                         G_CALLBACK(+[](WebKitUserContentManager*, WebKitJavascriptResult* said, WebKit* me) {
                             // The bridge has made a JSON string already, so the plain string is
                             // passed on. It belongs to the caller and needs g_free.
                             char* text = jsc_value_to_string(webkit_javascript_result_get_js_value(said));
                             me->_host.said(text);
                             g_free(text);
                         }),
                         this);
        // Registered only in the world named "game", the one the bridge runs in; scripts of the
        // page have no such handler.
        webkit_user_content_manager_register_script_message_handler_in_world(_content, "game", "game");
        // Injected at the start of the document, so that the bridge listens before the page's own
        // scripts can post.
        WebKitUserScript* bridge = webkit_user_script_new_for_world(
            kBridge, WEBKIT_USER_CONTENT_INJECT_TOP_FRAME, WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START,
            "game", nullptr, nullptr);
        webkit_user_content_manager_add_script(_content, bridge);
        webkit_user_script_unref(bridge);

        // Static because the backend goes on using it after the constructor. Only the
        // shared-memory callback is set, to match wpe_fdo_initialize_shm.
        static const wpe_view_backend_exportable_fdo_client client = {
            nullptr, nullptr,
            [](void* screen, wpe_fdo_shm_exported_buffer* b) { static_cast<Screen*>(screen)->Draw(b); },
            nullptr, nullptr};
        // Handed to the view's backend below, whose destroy function deletes it. The size of 1 by
        // 1 holds until Resize is called.
        auto* screen = new Screen{_link};
        screen->exported = wpe_view_backend_exportable_fdo_create(&client, screen, 1, 1);
        _backend = wpe_view_backend_exportable_fdo_get_view_backend(screen->exported);
        WebKitSettings* settings = webkit_settings_new_with_settings(
            "enable-webgl", false, "enable-media", false, "enable-page-cache", false, nullptr);
        // The view owns its backend.
        WebKitWebViewBackend* backend = webkit_web_view_backend_new(
            _backend,
            [](void* data) {
                // Runs when the view lets go of its backend, which may be after the WebKit object
                // is gone; hence Screen has its own copy of the link.
                std::unique_ptr<Screen> screen(static_cast<Screen*>(data));
                wpe_view_backend_exportable_fdo_destroy(screen->exported);
            },
            screen);
        _view =
            WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "backend", backend, "web-context", _context,
                                         "user-content-manager", _content, "settings", settings, nullptr));
        g_object_unref(settings);
        Connect(
            "load-changed", +[](WebKitWebView*, WebKitLoadEvent event, WebKit* me) {
                // A new page has begun to replace the old one, so both halves of "finished" have
                // to happen again.
                if (event == WEBKIT_LOAD_COMMITTED) me->_isLoaded = me->_isDrawn = false;
                if (event == WEBKIT_LOAD_FINISHED) me->Finished();
            });
        Connect(
            "load-failed", +[](WebKitWebView*, WebKitLoadEvent, char*, GError* why, WebKit* me) {
                // A link to elsewhere ends like this as well.
                if (!g_error_matches(why, WEBKIT_POLICY_ERROR,
                                     WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE))
                    me->Fail(why->code, why->message);
                // True means handled, or WebKit would show an error page of its own. A finished
                // event still follows, which is why Finished looks at _failed.
                return gboolean(true);
            });
        Connect(
            "decide-policy",
            +[](WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, WebKit* me) {
                // False leaves responses to WebKit's own rule. For navigations the answer is
                // turned round: a page that stays is left to WebKit, and for one that doesn't
                // Stays has already decided.
                if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) return gboolean(false);
                return gboolean(!me->Stays(WEBKIT_NAVIGATION_POLICY_DECISION(decision), type));
            });
        Connect(
            "web-process-terminated", +[](WebKitWebView*, WebKitWebProcessTerminationReason why, WebKit* me) {
                me->Fail(0, "the browser has died, reason " + std::to_string(why));
            });
        // A view without a window has none of these states by itself, and WebKit holds back
        // drawing and timers of pages it takes for hidden.
        wpe_view_backend_add_activity_state(_backend, wpe_view_activity_state_visible |
                                                          wpe_view_activity_state_focused |
                                                          wpe_view_activity_state_in_window);
    }
    ~WebKit() override {
        *_link = nullptr;
        if (!_view) return;
        // Handlers go first, so that ending the web process on purpose isn't reported to the host
        // as a failure.
        g_signal_handlers_disconnect_by_data(_view, this);
        g_signal_handlers_disconnect_by_data(_content, this);
        webkit_web_view_terminate_web_process(_view);
        g_clear_object(&_view);
        g_clear_object(&_content);
        g_clear_object(&_context);
        // Works off what the teardown has left in the main loop. The link is null by now, so late
        // drawings and requests find no page.
        Step();
    }
    bool Works() const { return _view; }

    void Load(const std::string& address) override {
        // Failures are told once per Load, so the mark is cleared here. _home has to be set before
        // loading starts, since Stays compares every navigation with it.
        _failed = false;
        _home = OriginOf(Inside(address));
        webkit_web_view_load_uri(_view, Inside(address).c_str());
    }
    // The callback moves to the heap because the result comes in a later Step; the lambda takes it
    // back into a unique_ptr, which frees it on either path.
    void Evaluate(const std::string& script, std::function<void(bool, std::string)> then) override {
        webkit_web_view_run_javascript(
            _view, script.c_str(), nullptr,
            [](GObject* view, GAsyncResult* result, void* data) {
                std::unique_ptr<std::function<void(bool, std::string)>> then(
                    static_cast<std::function<void(bool, std::string)>*>(data));
                // Filled when there is no value. The text is cut after its first colon and space,
                // so "page:3:5: TypeError: x" becomes "TypeError: x".
                GError* why = nullptr;
                if (auto* value =
                        webkit_web_view_run_javascript_finish(WEBKIT_WEB_VIEW(view), result, &why)) {
                    char* json = jsc_value_to_json(webkit_javascript_result_get_js_value(value), 0);
                    (*then)(true, json ? json : "null");
                    g_free(json);
                    webkit_javascript_result_unref(value);
                } else {
                    // A value that can't leave the page, such as a promise, is no failure.
                    // Its address stands before it, perhaps with a token.
                    const char* what = strstr(why->message, ": ");
                    (*then)(!*why->message, what ? what + 2 : why->message);
                    g_error_free(why);
                }
            },
            new std::function<void(bool, std::string)>(std::move(then)));
    }
    void Resize(int width, int height, float scale) override {
        // A page of 400 by 800 units at scale 2 is drawn with 800 by 1600 pixels.
        wpe_view_backend_dispatch_set_device_scale_factor(_backend, scale);
        wpe_view_backend_dispatch_set_size(_backend, width, height);
    }
    void Finger(Touch what, int id, int x, int y) override {
        const auto type = what == Touch::Down ? wpe_input_touch_event_type_down
                          : what == Touch::Up ? wpe_input_touch_event_type_up
                                              : wpe_input_touch_event_type_motion;
        // Each event carries a single point; several fingers are told apart by their id. Both
        // structs are needed only during the dispatch, so they can live on the stack.
        const wpe_input_touch_event_raw point = {type, Now(), id, x, y};
        wpe_input_touch_event event = {&point, 1, type, id, point.time, 0};
        wpe_view_backend_dispatch_touch_event(_backend, &event);
    }
    void Wheel(int x, int y, double right, double down) override {
        wpe_input_axis_2d_event event = {};
        // The 2d flag tells WebKit to read x_axis and y_axis of the larger struct, although only
        // its base is passed.
        event.base.type = wpe_input_axis_event_type(wpe_input_axis_event_type_mask_2d |
                                                    wpe_input_axis_event_type_motion_smooth);
        event.base.time = Now();
        event.base.x = x, event.base.y = y;
        // Right and down are positive for callers and negative for WPE: 120 down becomes a y_axis
        // of -120.
        event.x_axis = -right, event.y_axis = -down;
        wpe_view_backend_dispatch_axis_event(_backend, &event.base);
    }
    void Key(uint32_t symbol) override {
        for (const bool down : {true, false}) {
            // No hardware code and no modifiers are sent, so a capital letter has to come as its
            // own symbol.
            wpe_input_keyboard_event event = {Now(), symbol, 0, down, 0};
            wpe_view_backend_dispatch_keyboard_event(_backend, &event);
        }
    }
    void Type(const std::string& text) override {
        // Goes by characters, not bytes, so an é of two bytes is one key. The text has to be valid
        // UTF-8, and a zero byte ends it.
        for (const char* at = text.c_str(); *at; at = g_utf8_next_char(at))
            Key(wpe_unicode_to_key_code(g_utf8_get_char(at)));
    }
    void Step() override {
        // Without blocking, until no source is ready. The host's callbacks run in here unless a
        // call into WebKit raises them directly.
        while (g_main_context_iteration(nullptr, false)) {
        }
    }

private:
    using Link = std::shared_ptr<WebKit*>;  // null once this is gone: the browser's objects may outlive it

    // Where the browser puts what it has drawn.
    struct Screen {
        Link page;
        wpe_view_backend_exportable_fdo* exported = nullptr;

        void Draw(wpe_fdo_shm_exported_buffer* buffer) {
            wl_shm_buffer* shm = wpe_fdo_shm_exported_buffer_get_shm_buffer(buffer);
            // Guards the reading of memory shared with another process, which could shrink it
            // meanwhile. The pixels are valid only during the drawn callback, so the host has to
            // copy what it wants to keep.
            wl_shm_buffer_begin_access(shm);
            if (*page) {
                (*page)->_host.drawn(static_cast<const uint8_t*>(wl_shm_buffer_get_data(shm)),
                                     wl_shm_buffer_get_width(shm), wl_shm_buffer_get_height(shm),
                                     wl_shm_buffer_get_stride(shm));
                (*page)->Drawn();
            }
            wl_shm_buffer_end_access(shm);
            // Done even when the page is gone. The buffer goes back to the browser, and
            // frame_complete lets it draw the next one; without that the picture would stand
            // still.
            wpe_view_backend_exportable_fdo_dispatch_release_shm_exported_buffer(exported, buffer);
            wpe_view_backend_exportable_fdo_dispatch_frame_complete(exported);
        }
    };

    // Milliseconds from a clock that never goes back; in 32 bits they wrap round after about 49
    // days.
    static uint32_t Now() { return uint32_t(g_get_monotonic_time() / 1000); }
    template <class Handler>
    void Connect(const char* signal, Handler handler) {
        // Handlers have to be plain function pointers, hence the plus before each lambda. Passing
        // this as data is what lets the destructor disconnect them all at once.
        g_signal_connect(_view, signal, G_CALLBACK(handler), this);
    }

    // Pages of the origin that was asked for; whatever else the player taps leaves the game.
    bool Stays(WebKitNavigationPolicyDecision* decision, WebKitPolicyDecisionType type) {
        auto* action = webkit_navigation_policy_decision_get_navigation_action(decision);
        const std::string address = webkit_uri_request_get_uri(webkit_navigation_action_get_request(action));
        // Compared in the inner form, so a link written with https to the same origin counts as
        // home too.
        const bool isHome = OriginOf(Inside(address)) == _home;
        if (isHome && type == WEBKIT_POLICY_DECISION_TYPE_NAVIGATION_ACTION && address.starts_with(kScheme))
            return true;
        // Everything else is stopped here. A home link with https or for a new window is loaded
        // into this view instead; a link elsewhere goes to the host if the player tapped it, and
        // is dropped if a script started it.
        webkit_policy_decision_ignore(WEBKIT_POLICY_DECISION(decision));
        if (isHome)
            webkit_web_view_load_uri(_view, Inside(address).c_str());
        else if (webkit_navigation_action_is_user_gesture(action))
            _host.left(Outside(address));
        return false;
    }

    void Finished() {
        WebKitWebResource* page = webkit_web_view_get_main_resource(_view);
        WebKitURIResponse* response = page ? webkit_web_resource_get_response(page) : nullptr;
        const int status = response ? int(webkit_uri_response_get_status_code(response)) : 0;
        // For WebKit a page with status 404 has loaded well, so refusals are sorted out here.
        if (status >= 400) return Fail(status, "the server refuses the page");
        // The finished event comes after failed loads as well; only without a failure does the
        // page count as loaded.
        _isLoaded = !_failed;
        if (_isLoaded && _isDrawn) _host.finished();
    }
    void Drawn() {
        // Loading and the first drawing can end in either order, and whichever is last reports.
        // Later drawings find _isDrawn set and stay silent.
        if (!std::exchange(_isDrawn, true) && _isLoaded) _host.finished();
    }
    void Fail(int code, const std::string& why) {
        // One failure often brings others after it; the host hears only the first until the next
        // Load.
        if (!std::exchange(_failed, true)) _host.failed(code, why);
    }

    void Fetch(WebKitURISchemeRequest* request) {
        // The host may answer long after this returns, so the request is kept alive. A shared_ptr
        // holds the reference because std::function has to be copyable; the last copy to go
        // releases it.
        g_object_ref(request);
        const std::shared_ptr<WebKitURISchemeRequest> open(request, g_object_unref);
        // Captures the request but not this, so an answer may still come after the browser has
        // been closed.
        _host.fetch(Outside(webkit_uri_scheme_request_get_uri(request)), [open](Answer answer) {
            if (!answer.status) {
                GError* why =
                    g_error_new_literal(WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_FAILED, "nobody answers");
                webkit_uri_scheme_request_finish_error(open.get(), why);
                return g_error_free(why);
            }
            // Copies the body, since the answer is gone before WebKit has read the stream.
            GBytes* bytes = g_bytes_new(answer.body.data(), answer.body.size());
            GInputStream* stream = g_memory_input_stream_new_from_bytes(bytes);
            WebKitURISchemeResponse* response =
                webkit_uri_scheme_response_new(stream, int64_t(answer.body.size()));
            webkit_uri_scheme_response_set_status(response, guint(answer.status), nullptr);
            webkit_uri_scheme_response_set_content_type(response, answer.type.c_str());
            webkit_uri_scheme_request_finish_with_response(open.get(), response);
            // The request holds its own references by now; these three give up the ones made here.
            g_object_unref(response);
            g_object_unref(stream);
            g_bytes_unref(bytes);
        });
    }

    const Host _host;
    // Shared with the scheme handler and the Screen, which see the same inner pointer and so
    // notice when the destructor sets it to null.
    const Link _link = std::make_shared<WebKit*>(this);
    wpe_view_backend* _backend = nullptr;
    WebKitWebContext* _context = nullptr;
    WebKitUserContentManager* _content = nullptr;
    // Null means that setting up has failed; apart from the destructor, Works and Step, the
    // methods need it or _backend.
    WebKitWebView* _view = nullptr;
    std::string _home;
    bool _failed = false, _isLoaded = false, _isDrawn = false;
};

}  // namespace

// The caller owns the result and ends the browser by deleting it. One that doesn't work is deleted
// here.
extern "C" Browser* OpenBrowser(Browser::Host host) {
    auto browser = std::make_unique<WebKit>(std::move(host));
    return browser->Works() ? browser.release() : nullptr;
}
