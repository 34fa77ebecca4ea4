/*
 * Gathers facts about a Linux machine once, in the constructor, and passes clipboard, screen
 * saver, links and window on to SDL. Where video is not initialised, the calls for the first three
 * still note their state in members and leave SDL alone. The network is read anew from the
 * interfaces at each call, unless internet is set, which then decides.
 */
#include "engine/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/device/Files.h"

namespace Engine {

static bool HasWindow() { return SDL_WasInit(SDL_INIT_VIDEO); }

Device::Device() {
    model = Files::Read("/sys/devices/virtual/dmi/id/product_name").value_or("");
    // If there are only blanks, the search gives npos, and npos + 1 is 0, so the whole text goes.
    model.erase(model.find_last_not_of(" \n") + 1);
    if (model.empty()) model = "PC";

    utsname system;
    if (uname(&system) == 0) operatingSystem = std::string(system.sysname) + " " + system.release;
    // Pages of 4096 bytes count as 4 KB, so 4194304 of them give 16384 MB.
    memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) * (sysconf(_SC_PAGESIZE) / 1024) / 1024);

    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {  // such as "de_AT.UTF-8"
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        std::string_view locale = value;
        if (locale.size() >= 5 && locale[2] == '_') {
            language = locale.substr(0, 2);
            country = locale.substr(3, 2);
        }
        // The first variable that is set decides, even if it has another form, such as "C";
        // language and country then stay as they were.
        break;
    }
}

std::string Device::Clipboard() const {
    if (!HasWindow()) return _clipboard;
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::SetClipboard(const std::string& text) {
    _clipboard = text;
    if (HasWindow()) SDL_SetClipboardText(text.c_str());
}

void Device::SetStaysAwake(bool staysAwake) {
    _staysAwake = staysAwake;
    if (HasWindow()) staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

bool Device::OpenUrl(const std::string& url) {
    const char* opened[] = {"https://", "http://", "geo:", "market:"};
    if (std::none_of(std::begin(opened), std::end(opened),
                     [&](const char* kind) { return strncasecmp(url.c_str(), kind, strlen(kind)) == 0; })) {
        Log::Warning("Not a web address: " + url);
        return false;
    }
    if (HasWindow() && SDL_OpenURL(url.c_str()) != 0) {
        Log::Error("Cannot open " + url + ": " + SDL_GetError());
        return false;
    }
    // Without video the address is just noted and counts as opened.
    openedUrls.push_back(url);
    return true;
}

Reachability Device::NetworkReachability() const {
    if (internet) return *internet;
    Reachability found = Reachability::None;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return found;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        const bool hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        if (!hasAddress || !(one->ifa_flags & IFF_RUNNING) || (one->ifa_flags & IFF_LOOPBACK)) continue;
        const std::string_view name = one->ifa_name;
        const bool mobile = name.starts_with("wwan") || name.starts_with("ppp");
        // The greatest kind wins, by the order of the enumerators. Interfaces that are not
        // running, have no IP address or are the loopback were skipped above.
        found = std::max(found, mobile ? Reachability::Mobile : Reachability::Lan);
    }
    freeifaddrs(all);
    return found;
}

void Device::MoveToBackground() {
    wasLeft = true;
    if (SDL_Window* window = SDL_GL_GetCurrentWindow()) SDL_MinimizeWindow(window);
}

}  // namespace Engine
