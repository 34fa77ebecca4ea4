#pragma once

#include "engine/device/Device.h"
#include "sightframe/kit/Engine.h"
#include "standins/ar/YardCamera.h"

namespace Orvex::StandIns {

class ArRecorder;

// The phone that the player holds up in a made-up yard: what answers in place of the AR engine. It turns with
// a finger that drags over its picture, and goes where a script tells it. Outlives the game.
class ArPhone : public Sightframe::ArEngine {
public:
    explicit ArPhone(YardCamera& camera);
    ~ArPhone() override;
    // Before the game starts.
    void Install(Engine::Container& device);

    // How it is held: metres, and degrees to the right and down.
    struct Hold {
        glm::vec3 place{0, 1.45f, -0.4f};
        float right = 0, down = 8;
    };
    Hold hold;
    glm::mat4 Pose() const;  // of its upright screen, in the yard
    // In so many seconds.
    void MoveTo(const Hold& to, float seconds);

    // What the phone can do; some can't.
    Sightframe::ARHardwareCapability hardware = Sightframe::ARHardwareCapability::Capable;
    Sightframe::ARSoftwareSupport software = Sightframe::ARSoftwareSupport::Supported;
    // Whoever hears of the running session: for what doesn't happen by itself. Null without one.
    const Sightframe::EngineEvents* Listener() const;

    void CheckCapabilityAndSupport(
        std::function<void(Sightframe::ARHardwareCapability, Sightframe::ARSoftwareSupport)> answer)
        override {
        answer(hardware, software);
    }
    std::unique_ptr<Sightframe::EngineSession> Open(const Sightframe::Guid& stage,
                                                    Sightframe::EngineEvents events) override;
    std::vector<Sightframe::ARVideoFormat> GetSupportedVideoFormats() const override;
    std::shared_ptr<const Sightframe::EngineReferenceImage> CreateReferenceImage(
        const Engine::Image& picture, float physicalWidth) override;
    void LoadDepthModel(
        std::function<void(Sightframe::MonoDepthError, Sightframe::ModelParams)> answer) override;
    void PredictDepth(std::shared_ptr<Sightframe::EngineFrame> frame, DepthAnswer answer) override;
    // Only of its own last picture: it can't judge any other.
    void PredictDepth(std::shared_ptr<Engine::Texture> picture, DepthAnswer answer) override;
    std::unique_ptr<Sightframe::EngineFilePreloader> OpenFilePreloader() override;
    std::unique_ptr<Sightframe::EngineRecorder> OpenRecorder(const Sightframe::Guid& stage) override;
    std::unique_ptr<Sightframe::EngineLocationSession> OpenLocationSession(
        const Sightframe::Guid& stage) override;
    std::vector<Engine::LocationReading> heardLocations;  // by the last of those sessions
    bool SetDbowUrl(std::string url) override { return SetUrl(_dbowUrl, std::move(url)); }
    std::string GetDbowUrl() const override { return _dbowUrl; }
    bool SetMonodepthUrl(std::string url) override { return SetUrl(_monodepthUrl, std::move(url)); }
    std::string GetMonodepthUrl() const override { return _monodepthUrl; }

private:
    class Session;
    class Lens;
    class Frame;
    class KnownPicture;

    static bool SetUrl(std::string& kept, std::string url);
    void Step(float seconds);
    void FollowFingers(Engine::Container& device);

    YardCamera& _camera;
    const std::shared_ptr<Engine::Texture> _film;
    Engine::Container* _device = nullptr;
    Session* _session = nullptr;
    ArRecorder* _recorder = nullptr;
    std::shared_ptr<const Lens> _onFilm;  // through which its picture was last taken
    bool _sideways = false;               // as its screen is
    Hold _from, _to;
    float _moved = 0, _moving = 0;
    std::string _dbowUrl, _monodepthUrl;
    Engine::Owner _steps;  // has its handlers in the game's frame
};

}  // namespace Orvex::StandIns
