#pragma once

#include <glm/vec2.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Engine {

enum class Reachability { None, Mobile, Lan };
enum class LocationServiceStatus { Stopped, Initializing, Running, Failed };

// Where the device was and when, as its location service tells it.
struct LocationReading {
    float altitude = 0, latitude = 0, longitude = 0;
    float horizontalAccuracy = 0, verticalAccuracy = 0;  // metres
    double timestamp = 0;                                // seconds since 1970
};

// Whether the device's location service works, and how well. The game's own positions come from the platform
// plugin.
struct LocationService {
    bool enabledByUser = true;
    LocationServiceStatus status = LocationServiceStatus::Stopped;
    LocationServiceStatus statusOnceStarted = LocationServiceStatus::Running;
    float horizontalAccuracy = 5;  // metres
    LocationReading last;

    float desiredAccuracy = 10, updateDistance = 10;  // metres

    void Start() { status = enabledByUser ? statusOnceStarted : LocationServiceStatus::Failed; }
    void Start(float accuracy, float distance) {
        desiredAccuracy = accuracy;
        updateDistance = distance;
        Start();
    }
    void Stop() { status = LocationServiceStatus::Stopped; }
};

// The machine that the game runs on, as far as it can be known. The window fills in the screen; whoever plays
// the phone may change the rest.
class Device {
public:
    Device();

    std::string model, operatingSystem;
    int memoryMegabytes = 0;
    bool hasInstancing = true;  // the graphics card draws many of one thing at once
    std::string appVersion = "1.63.2";
    std::string language = "en", country = "US";
    glm::ivec2 screenSize{1080, 1920};
    float dotsPerInch = 150;  // without a screen

    // How often the window is drawn in a second: 10, 20, 30 or 60 times, whichever the wish reaches.
    int FrameRate() const { return _frameRate; }
    void SetFrameRate(int wanted) {
        _frameRate = wanted < 20 ? 10 : wanted < 30 ? 20 : wanted < 60 ? 30 : 60;
    }

    // What connects the machine now, unless whoever plays the phone has said something else.
    Reachability NetworkReachability() const;
    std::optional<Reachability> internet;

    LocationService location;
    static constexpr const char* kFineLocation = "android.permission.ACCESS_FINE_LOCATION";
    // What the player lets the game do, by the system's names. Whoever plays the phone grants all that is
    // asked.
    std::set<std::string, std::less<>> permissions;
    bool HasPermission(std::string_view name) const { return permissions.contains(name); }
    void RequestPermission(std::string name) { permissions.insert(std::move(name)); }
    // The system's page with the permissions of this game.
    void OpenAppSettings() { ++settingsOpened; }

    // Without a window the game has a clipboard to itself.
    std::string Clipboard() const;
    void SetClipboard(const std::string& text);
    // A desktop shares through its clipboard.
    void ShareText(const std::string& text) { SetClipboard(text); }

    // The screen doesn't go dark while nobody touches it.
    bool StaysAwake() const { return _staysAwake; }
    void SetStaysAwake(bool staysAwake);
    // Out of sight the game goes on in place of being paused.
    bool runsInBackground = false;

    // Hands a web address to the browser or a place (geo:) to the maps, or without a window only notes it.
    // False when that fails, and for every other kind of address.
    bool OpenUrl(const std::string& url);
    void Vibrate() { ++vibrations; }
    void MoveToBackground();

    // What has left the game so far.
    std::vector<std::string> openedUrls;
    int vibrations = 0, settingsOpened = 0;
    bool wasLeft = false;

private:
    std::string _clipboard;
    int _frameRate = 30;
    bool _staysAwake = false;
};

}  // namespace Engine
