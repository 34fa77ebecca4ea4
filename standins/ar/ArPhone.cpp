#include "standins/ar/ArPhone.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Image.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/kit/depth/DisparityBuffer.h"
#include "standins/ar/ArFiles.h"
#include "standins/ar/ArRecorder.h"

namespace Orvex::StandIns {

using namespace Sightframe;
using glm::vec2;
using glm::vec3;

static constexpr glm::ivec2 kPicture{540, 960}, kDepth{256, 384};
static constexpr float kAspect = float(kPicture.x) / float(kPicture.y);

static ModelParams DepthModel() { return {uint32_t(kDepth.x), uint32_t(kDepth.y), 0.2f, 100, "0.7.3"}; }

glm::mat4 ArPhone::Pose() const {
    return glm::translate(glm::mat4(1), hold.place) * glm::mat4_cast(FromEuler({hold.down, hold.right, 0}));
}
// The pose of an upright screen, for one that is held like this; or back.
static glm::mat4 Turned(const glm::mat4& pose, ScreenOrientation held, float way) {
    const float quarters = held == ScreenOrientation::LandscapeLeft        ? 1
                           : held == ScreenOrientation::PortraitUpsideDown ? 2
                           : held == ScreenOrientation::LandscapeRight     ? 3
                                                                           : 0;
    return glm::rotate(pose, quarters * way * glm::half_pi<float>(), {0, 0, 1});
}
static bool IsWide(ScreenOrientation held) {
    return held == ScreenOrientation::LandscapeLeft || held == ScreenOrientation::LandscapeRight;
}

// How it looks through its camera, which stands upright when the phone does.
class ArPhone::Lens : public EngineCamera {
public:
    Lens(const Yard::Lens& lens, const vec3& origin) : lens(lens), _origin(origin) {
        imageResolution = cpuImageResolution = kPicture;
        const float focalLength = float(kPicture.y) / 2 / lens.tall;
        intrinsics = {{focalLength, 0, 0}, {0, focalLength, 0}, {vec2(kPicture) / 2.f, 1}};
        cpuIntrinsics = intrinsics;
        transform = Tell(lens.pose);
        projectionMatrix = CalculateProjectionMatrix({kPicture}, 0.01f, 100);
    }

    // From the yard into the engine's frame, which begins where the phone was at first.
    glm::mat4 Tell(glm::mat4 placed) const {
        placed[3] -= glm::vec4(_origin, 0);
        return NARConversions::FromNARToEngine(placed);
    }
    // The tangents of half the angles that fit into the picture.
    vec2 Seen(const Viewport& viewport) const {
        const vec2 all = IsWide(viewport.orientation) ? vec2(lens.tall, lens.tall * kAspect)
                                                      : vec2(lens.tall * kAspect, lens.tall);
        const vec2 size(viewport.size);
        return size * std::min(all.x / size.x, all.y / size.y);
    }
    glm::mat3x2 DisplayTransform(const Viewport& viewport) const {
        const vec2 seen = Seen(viewport);
        const glm::mat3 upright(Turned(glm::mat4(1), viewport.orientation, -1));
        const auto at = [&](float x, float y) {
            const vec2 way = vec2(upright * vec3((x * 2 - 1) * seen.x, (1 - y * 2) * seen.y, 0)) / lens.tall;
            return vec2(way.x / kAspect, -way.y) * 0.5f + 0.5f;
        };
        return {at(1, 0) - at(0, 0), at(0, 1) - at(0, 0), at(0, 0)};
    }
    Ray RayAt(const Viewport& viewport, vec2 point) const {
        return lens.RayAt(DisplayTransform(viewport) * vec3(point.x, 1 - point.y, 1), kAspect);
    }

    glm::mat4 CalculateProjectionMatrix(const Viewport& viewport, float near, float far) const override {
        const vec2 seen = Seen(viewport);
        return glm::perspectiveLH_NO(2 * std::atan(seen.y), seen.x / seen.y, near, far);
    }
    glm::mat4 GetViewMatrix(ScreenOrientation orientation) const override {
        return glm::inverse(Tell(Turned(lens.pose, orientation, -1)));
    }
    vec2 ProjectPoint(const vec3& point, const Viewport& viewport) const override {
        // The view looks from the scene's side: there and back is the same.
        const glm::mat4 view = NARConversions::FromNARToEngine(GetViewMatrix(viewport.orientation));
        const glm::vec4 seen = CalculateProjectionMatrix(viewport, 0.01f, 100) * view *
                               glm::vec4(NARConversions::FromNARToEngine(point), 1);
        return (vec2(seen) / seen.w * 0.5f + 0.5f) * vec2(viewport.size);
    }

    const Yard::Lens lens;

private:
    const vec3 _origin;
};

class ArPhone::KnownPicture : public EngineReferenceImage {
public:
    KnownPicture(const Image& picture, float width)
        : size(width, width * float(picture.size.y) / float(picture.size.x)), _look(LookOf(picture)) {}

    bool IsLike(const Image& print) const {
        const auto other = LookOf(print);
        float apart = 0;
        for (size_t i = 0; i < _look.size(); ++i) apart += std::abs(_look[i] - other[i]);
        return apart / float(_look.size()) < 12;
    }
    const vec2 size;

private:
    static constexpr int kSide = 16;
    using Look = std::array<float, kSide * kSide>;
    // How bright each part is.
    static Look LookOf(const Image& picture) {
        Look look{};
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x) {
                const glm::ivec2 from = picture.size * glm::ivec2(x, y) / kSide;
                const glm::ivec2 to = glm::max(picture.size * glm::ivec2(x + 1, y + 1) / kSide, from + 1);
                float& sum = look[size_t(y) * kSide + x];
                for (int row = from.y; row < to.y; ++row)
                    for (int column = from.x; column < to.x; ++column) sum += picture.At(column, row)[1];
                sum /= float((to.x - from.x) * (to.y - from.y));
            }
        return look;
    }
    const Look _look;
};

// What there was to see at one moment. Whatever costs something is worked out when somebody asks.
class ArPhone::Frame : public EngineFrame {
public:
    // Where depth was last measured; the frames until the next time share it.
    struct Depth {
        explicit Depth(std::shared_ptr<const Lens> lens) : lens(std::move(lens)) {}
        const DisparityBuffer& Measured(const Yard& yard) {
            if (!_buffer)
                _buffer =
                    std::make_unique<DisparityBuffer>(yard.Disparity(lens->lens, kDepth), kDepth,
                                                      lens->GetViewMatrix(ScreenOrientation::Portrait), true);
            return *_buffer;
        }
        const std::shared_ptr<const Lens> lens;

    private:
        std::unique_ptr<DisparityBuffer> _buffer;
    };
    struct World {
        Anchors anchors;
        Maps maps;
    };

    Frame(ArPhone& phone, std::shared_ptr<const Lens> lens, std::shared_ptr<const World> world,
          std::shared_ptr<Depth> depth, bool measuresLight)
        : _phone(phone),
          _lens(std::move(lens)),
          _world(std::move(world)),
          _depth(std::move(depth)),
          _measuresLight(measuresLight) {}

    std::shared_ptr<const EngineCamera> GetCamera() const override { return _lens; }
    std::vector<std::shared_ptr<Texture>> GetGPUTextures() const override {
        if (_released) return {};
        if (std::exchange(_phone._onFilm, _lens) != _lens) _phone._camera.Take(_lens->lens, _phone._film);
        return {_phone._film};
    }
    std::shared_ptr<const ImageBuffer> GetCPUImage() const override {
        if (_released || !GpuHandle::HasContext()) return nullptr;
        return std::make_shared<ImageBuffer>(ImageBuffer::FromColors(GetGPUTextures()[0]->Read()));
    }
    std::shared_ptr<const DisparityBuffer> GetDisparityBuffer() const override {
        if (_released || !_depth) return nullptr;
        auto depth = std::make_shared<DisparityBuffer>(_depth->Measured(Place()));
        depth->IsKeyframe = _depth->lens == _lens;
        return depth;
    }
    std::optional<ARLightEstimate> GetLightEstimate() const override {
        if (!_measuresLight) return {};
        const Ray ray = _lens->lens.RayAt(vec2(0.5f), kAspect);
        const Yard::Hit hit = Place().Cast(ray);
        const vec3 light = hit ? Place().Light(ray.At(hit.distance), hit.normal) : vec3(1);
        const float bright = (light.r + light.g + light.b) / 3;
        const vec3 color = light / std::max({light.r, light.g, light.b});
        return ARLightEstimate{.ambientIntensity = bright * 1000,
                               .colorCorrection = {color.r, color.g, color.b, bright}};
    }
    Anchors GetAnchors() const override { return _world->anchors; }
    Maps GetMaps() const override { return _world->maps; }
    // The corners of things, as far as they can be seen.
    std::optional<ARPointCloud> GetFeaturePoints() const override {
        ARPointCloud cloud;
        const vec3 eye(_lens->lens.pose[3]);
        const glm::mat4 view = glm::inverse(_lens->lens.pose);
        uint64_t number = 0;
        for (const Yard::Thing& thing : Place().Things())
            for (int corner = 0; corner < 8; ++corner, ++number) {
                if (thing.form != Yard::Thing::Box) continue;
                const vec3 to = thing.half * (vec3(corner & 1, corner >> 1 & 1, corner >> 2) * 2.f - 1.f);
                const vec3 at = thing.center + vec3(thing.turn.x * to.x + thing.turn.y * to.z, to.y,
                                                    thing.turn.x * to.z - thing.turn.y * to.x);
                const vec3 seen(view * glm::vec4(at, 1));
                const float tall = _lens->lens.tall * seen.z;
                if (std::abs(seen.y) > tall || std::abs(seen.x) > tall * kAspect) continue;
                const float far = glm::distance(eye, at);
                if (Place().Cast({eye, (at - eye) / far}, far * 0.99f)) continue;
                cloud.points.push_back(vec3(_lens->Tell(glm::translate(glm::mat4(1), at))[3]));
                cloud.identifiers.push_back(number);
            }
        return cloud;
    }

    std::vector<ARHitTestResult> HitTest(const Viewport& viewport, vec2 point,
                                         ARHitTestResultType types) const override {
        using enum ARHitTestResultType;
        const Ray ray = _lens->RayAt(viewport, point);
        const Yard::Hit hit = Place().Cast(ray);
        std::vector<ARHitTestResult> hits;
        if (!hit) return hits;
        ARHitTestResult there{
            .distance = hit.distance,
            .worldTransform = _lens->Tell(glm::translate(glm::mat4(1), ray.At(hit.distance)))};
        const auto add = [&](ARHitTestResultType type) {
            if (!Includes(types, type)) return;
            there.type = type;
            hits.push_back(there);
        };
        for (const ARPlaneAnchor& plane : _world->anchors.planes) {
            there.localTransform = glm::inverse(plane.transform) * there.worldTransform;
            const vec3 off = glm::abs(vec3(there.localTransform[3]));
            const float level =
                std::abs(glm::dot(vec3(plane.transform[1]), NARConversions::FromNARToEngine(hit.normal)));
            if (level < 0.9f || off.y > 0.05f) continue;
            there.plane = plane;
            add(ExistingPlane);
            if (off.x > plane.extent.x / 2 || off.z > plane.extent.z / 2) continue;
            add(ExistingPlaneUsingExtent);
            add(ExistingPlaneUsingGeometry);
        }
        const bool isKnown = bool(there.plane);
        there.plane = {};
        there.localTransform = glm::mat4(1);
        if (!isKnown) {
            if (hit.normal.y > 0.9f) add(EstimatedHorizontalPlane);
            if (std::abs(hit.normal.y) < 0.1f) add(EstimatedVerticalPlane);
            add(EstimatedArbitraryPlane);
        }
        add(FeaturePoint);
        return hits;
    }
    glm::mat3x2 CalculateDisplayTransform(const Viewport& viewport) const override {
        return _lens->DisplayTransform(viewport);
    }
    void ReleaseImageAndTextures() override { _released = true; }

private:
    const Yard& Place() const { return _phone._camera.Place(); }

    ArPhone& _phone;
    const std::shared_ptr<const Lens> _lens;
    const std::shared_ptr<const World> _world;
    const std::shared_ptr<Depth> _depth;
    const bool _measuresLight;
    bool _released = false;
};

// Finds a surface after the player has looked at it for a moment, and then sees more and more of it.
class ArPhone::Session : public EngineSession {
public:
    Session(ArPhone& phone, EngineEvents events)
        : events(std::move(events)), _phone(phone), _yard(phone._camera.Place()), _origin(phone.hold.place) {
        phone._session = this;
    }
    ~Session() override { _phone._session = nullptr; }

    void Run(const ARWorldTrackingConfiguration& configuration, RunOptions options) override {
        _configuration = configuration;
        _running = true;
        _tracked = 0;
        if (Includes(options, RunOptions::ResetTracking)) _origin = _phone.hold.place;
        if (configuration.isSharedExperienceEnabled)
            _origin = vec3(0);  // the same for all phones in the yard
        if (Includes(options, RunOptions::RemoveExistingAnchors) ||
            Includes(options, RunOptions::ResetTracking)) {
            _looks.clear();
            Change([](Frame::World& world) { world = {}; });
        }
    }
    void Pause() override { _running = false; }
    void AddAnchor(const ARAnchor& anchor) override {
        Change([&](Frame::World& world) { world.anchors.anchors.push_back(anchor); });
        events.didAddAnchors({.anchors = {anchor}});
    }
    void RemoveAnchor(const Guid& identifier) override {
        Anchors gone;
        Change([&](Frame::World& world) {
            const auto take = [&](auto& from, auto& to) {
                for (const auto& anchor : from)
                    if (anchor.identifier == identifier) to.push_back(anchor);
                std::erase_if(from, [&](const auto& anchor) { return anchor.identifier == identifier; });
            };
            take(world.anchors.anchors, gone.anchors);
            take(world.anchors.planes, gone.planes);
            take(world.anchors.images, gone.images);
        });
        if (!gone.Empty()) events.didRemoveAnchors(std::move(gone));
    }
    std::optional<ModelParams> GetMonoDepthModelParams() const override { return DepthModel(); }

    void Step(float seconds) {
        const float rate =
            _configuration.videoFormat ? float(_configuration.videoFormat->framesPerSecond) : 30;
        if (!_running || (_since += seconds) < 0.99f / rate) return;
        const float passed = std::exchange(_since, 0.f);
        _tracked += passed;
        _measured += passed;

        const auto held = _phone._sideways ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
        const auto lens = std::make_shared<Lens>(Yard::Lens{Turned(_phone.Pose(), held, 1)}, _origin);
        Track(*lens, passed);
        if (!_configuration.isDepthEstimationEnabled)
            _depth = nullptr;
        else if (const auto wanted = float(_configuration.depthTargetFrameRate);
                 !_depth || _measured >= 0.99f / (wanted > 0 ? wanted : 20))
            _measured = 0, _depth = std::make_shared<Frame::Depth>(lens);
        LookAround(*lens, passed);
        const auto frame =
            std::make_shared<Frame>(_phone, lens, _world, _depth, _configuration.lightEstimationEnabled);
        if (_phone._recorder) _phone._recorder->See(*frame, passed);
        events.didUpdateFrame(frame);
    }

    const EngineEvents events;

private:
    using Thing = Yard::Thing;

    void Change(const std::function<void(Frame::World&)>& change) {
        auto world = std::make_shared<Frame::World>(*_world);
        change(*world);
        _world = std::move(world);
    }

    void Track(Lens& lens, float seconds) {
        constexpr float kStart = 0.4f, kFast = 250;  // seconds, and degrees a second
        const vec3 before = std::exchange(_forward, vec3(lens.lens.pose[2]));
        const float turned = glm::degrees(std::acos(std::min(glm::dot(before, _forward), 1.f)));
        using enum Sightframe::TrackingStateReason;
        lens.trackingStateReason = _tracked < kStart          ? Initializing
                                   : turned > kFast * seconds ? ExcessiveMotion
                                                              : None;
        lens.trackingState =
            lens.trackingStateReason == None ? TrackingState::Normal : TrackingState::Limited;
        if (std::exchange(_reason, lens.trackingStateReason) != lens.trackingStateReason)
            events.cameraDidChangeTrackingState(std::make_shared<Lens>(lens));
    }

    void LookAround(const Lens& lens, float seconds) {
        const bool wasNews = std::floor(_tracked) != std::floor(_tracked - seconds);
        if (wasNews && _configuration.isSharedExperienceEnabled) LearnMap();
        if (wasNews) FindPictures(lens);
        const Yard::Lens ahead{_phone.Pose()};
        const Ray ray = ahead.RayAt({0.5f, 0.6f}, kAspect);
        const Yard::Hit hit = _yard.Cast(ray, 5);
        if (!hit || hit.thing->form != Thing::Box) return;
        const bool isWanted =
            _configuration.planeDetection == PlaneDetection::Horizontal ? hit.normal.y > 0.9f
            : _configuration.planeDetection == PlaneDetection::Vertical ? std::abs(hit.normal.y) < 0.1f
                                                                        : false;
        if (isWanted) LookAt(lens, hit, ray.At(hit.distance), seconds);
    }

    void LookAt(const Lens& lens, const Yard::Hit& hit, const vec3& at, float seconds) {
        constexpr float kNotice = 1, kNews = 0.5f, kFirst = 1.3f, kGrowth = 0.15f, kWidest = 2.2f;
        Look& look = _looks[hit.thing];
        const float before = std::exchange(look.seconds, look.seconds + seconds);
        if (look.seconds < kNotice) return;
        const Thing& thing = *hit.thing;
        if (!look.plane) {
            // Along its sides, with y away from it.
            const bool isLevel = hit.normal.y > 0.9f;
            const vec3 up = hit.normal, ahead = isLevel ? vec3(thing.turn.y, 0, thing.turn.x) : vec3(0, 1, 0);
            const vec3 right = glm::cross(up, ahead);
            const auto half = [&](const vec3& way) {
                const vec3 own(thing.turn.x * way.x - thing.turn.y * way.z, way.y,
                               thing.turn.y * way.x + thing.turn.x * way.z);
                return glm::dot(glm::abs(own), thing.half);
            };
            look.most = glm::min(vec2(half(right), half(ahead)) * 2.f, kWidest);
            const vec2 size = glm::min(look.most, kFirst), room = vec2(half(right), half(ahead)) - size / 2.f;
            const vec3 off = at - thing.center;
            const vec3 middle = thing.center + up * half(up) +
                                right * std::clamp(glm::dot(off, right), -room.x, room.x) +
                                ahead * std::clamp(glm::dot(off, ahead), -room.y, room.y);
            ARPlaneAnchor plane;
            look.plane = plane.identifier = Guid::New();
            plane.transform = lens.Tell({{right, 0}, {up, 0}, {ahead, 0}, {middle, 1}});
            plane.alignment = isLevel ? PlaneAlignment::Horizontal : PlaneAlignment::Vertical;
            Grow(plane, size);
            Change([&](Frame::World& world) { world.anchors.planes.push_back(plane); });
            events.didAddAnchors({.planes = {std::move(plane)}});
        } else if (std::floor(before / kNews) != std::floor(look.seconds / kNews)) {
            std::optional<ARPlaneAnchor> news;
            Change([&](Frame::World& world) {
                for (ARPlaneAnchor& plane : world.anchors.planes) {
                    const vec2 size(plane.extent.x, plane.extent.z),
                        larger = glm::min(size + kGrowth, look.most);
                    if (plane.identifier != look.plane || larger == size) continue;
                    Grow(plane, larger);
                    news = plane;
                }
            });
            if (news) events.didUpdateAnchors({.planes = {std::move(*news)}});
        }
    }
    static void Grow(ARPlaneAnchor& plane, vec2 size) {
        plane.extent = {size.x, 0, size.y};
        const vec2 half = size / 2.f;
        plane.planeGeometry = {
            .boundaryVertices = {
                {-half.x, 0, -half.y}, {-half.x, 0, half.y}, {half.x, 0, half.y}, {half.x, 0, -half.y}}};
    }

    // A board is recognised when most of it can be seen.
    void FindPictures(const Lens& lens) {
        for (const ARReferenceImage& wanted : _configuration.DetectionImages)
            for (const Thing& thing : _yard.Things()) {
                const auto* picture = dynamic_cast<const KnownPicture*>(wanted.engine.get());
                const auto isFound = [&](const ARImageAnchor& known) {
                    return known.referenceImage.engine == wanted.engine;
                };
                if (!picture || !thing.print || std::ranges::any_of(_world->anchors.images, isFound))
                    continue;
                const vec3 eye(lens.lens.pose[3]),
                    way = thing.center - eye, seen(glm::inverse(lens.lens.pose) * glm::vec4(thing.center, 1));
                const float far = glm::length(way), tall = lens.lens.tall * seen.z;
                if (way.z < 0.5f * far || far > 6 || std::abs(seen.y) > tall ||
                    std::abs(seen.x) > tall * kAspect || _yard.Cast({eye, way / far}).thing != &thing ||
                    !picture->IsLike(*thing.print))
                    continue;
                ARImageAnchor image;
                image.identifier = Guid::New();
                image.transform = lens.Tell({{1, 0, 0, 0}, {0, 0, -1, 0}, {0, 1, 0, 0}, {thing.center, 1}});
                image.referenceImage = wanted;
                Change([&](Frame::World& world) { world.anchors.images.push_back(image); });
                events.didAddAnchors({.images = {std::move(image)}});
            }
    }

    void LearnMap() {
        if (!_world->maps.empty()) return events.didUpdateMaps(_world->maps);
        const ARMap map{.identifier = Guid::New(), .transform = glm::mat4(1)};
        Change([&](Frame::World& world) { world.maps = {map}; });
        events.didAddMaps({map});
    }

    struct Look {
        float seconds = 0;
        std::optional<Guid> plane;
        vec2 most{0};
    };

    ArPhone& _phone;
    const Yard& _yard;
    vec3 _origin, _forward{0, 0, 1};
    ARWorldTrackingConfiguration _configuration;
    std::shared_ptr<const Frame::World> _world = std::make_shared<Frame::World>();
    std::shared_ptr<Frame::Depth> _depth;
    std::map<const Thing*, Look> _looks;
    TrackingStateReason _reason = TrackingStateReason::None;
    float _since = 0, _tracked = 0, _measured = 0;
    bool _running = false;
};

ArPhone::ArPhone(YardCamera& camera) : _camera(camera), _film(Texture::CreateTarget(kPicture, 4)) {}
ArPhone::~ArPhone() = default;

const EngineEvents* ArPhone::Listener() const { return _session ? &_session->events : nullptr; }

std::unique_ptr<EngineSession> ArPhone::Open(const Guid& /*stage*/, EngineEvents events) {
    return std::make_unique<Session>(*this, std::move(events));
}

std::vector<ARVideoFormat> ArPhone::GetSupportedVideoFormats() const {
    return {{30, vec2(kPicture), vec2(kPicture)}, {15, vec2(kPicture), vec2(kPicture)}};
}

std::shared_ptr<const EngineReferenceImage> ArPhone::CreateReferenceImage(const Image& picture,
                                                                          float physicalWidth) {
    if (picture.size.x < 16 || picture.size.y < 16 || physicalWidth <= 0) return nullptr;
    return std::make_shared<KnownPicture>(picture, physicalWidth);
}

void ArPhone::LoadDepthModel(std::function<void(MonoDepthError, ModelParams)> answer) {
    answer(MonoDepthError::None, DepthModel());
}
void ArPhone::PredictDepth(std::shared_ptr<EngineFrame> frame, DepthAnswer answer) {
    const auto lens = std::dynamic_pointer_cast<const Lens>(frame->GetCamera());
    answer(MonoDepthError::None,
           std::make_shared<DisparityBuffer>(Frame::Depth(lens).Measured(_camera.Place())));
}
void ArPhone::PredictDepth(std::shared_ptr<Texture> picture, DepthAnswer answer) {
    if (picture != _film || !_onFilm) return answer(MonoDepthError::InvalidImage, nullptr);
    answer(MonoDepthError::None,
           std::make_shared<DisparityBuffer>(Frame::Depth(_onFilm).Measured(_camera.Place())));
}

std::unique_ptr<EngineFilePreloader> ArPhone::OpenFilePreloader() {
    return std::make_unique<ArFiles>(*_device);
}
std::unique_ptr<EngineRecorder> ArPhone::OpenRecorder(const Guid& /*stage*/) {
    return std::make_unique<ArRecorder>(_recorder);
}

std::unique_ptr<EngineLocationSession> ArPhone::OpenLocationSession(const Guid& /*stage*/) {
    struct Listener : EngineLocationSession {
        explicit Listener(ArPhone& phone) : phone(phone) { phone.heardLocations.clear(); }
        void StatusUpdate(int32_t) override {}
        void LocationUpdate(const LocationReading& reading) override {
            auto& heard = phone.heardLocations;
            if (heard.size() >= 100) heard.erase(heard.begin());
            heard.push_back(reading);
        }
        ArPhone& phone;
    };
    return std::make_unique<Listener>(*this);
}

bool ArPhone::SetUrl(std::string& kept, std::string url) {
    if (url.size() > 200) return false;
    kept = std::move(url);
    return true;
}

void ArPhone::Install(Container& device) {
    _device = &device;
    device.Instance<ArPhone, ArEngine>(*this);
    device.Loop().beforeUpdate.Add(_steps, [this, &device] {
        if (!_session) return;
        FollowFingers(device);
        const glm::ivec2 screen = device.GetOrAdd<SceneRenderer>().screenSize;
        _sideways = screen.x > screen.y;
        Step(device.Loop().clock.delta);
    });
}

void ArPhone::MoveTo(const Hold& to, float seconds) {
    _from = hold;
    _to = to;
    _moved = 0;
    _moving = seconds;
    if (seconds <= 0) hold = to;
}

void ArPhone::Step(float seconds) {
    if (_moved < _moving) {
        _moved = std::min(_moved + seconds, _moving);
        const float t = glm::smoothstep(0.f, 1.f, _moved / _moving);
        hold = {glm::mix(_from.place, _to.place, t), glm::mix(_from.right, _to.right, t),
                glm::mix(_from.down, _to.down, t)};
    }
    _session->Step(seconds);
}

void ArPhone::FollowFingers(Container& device) {
    constexpr float kTap = 20, kDegrees = 60;  // over the whole height of the screen
    const Ui& ui = Ui::In(device);
    if (ui.input->Touches().empty()) return;
    const Touch& finger = ui.input->Touches().front();
    if (finger.isTaken || glm::length(finger.Moved()) < kTap) return;
    const vec2 turn = finger.Delta() / ui.ScreenSize().y * kDegrees;
    hold.right -= turn.x;
    hold.down = std::clamp(hold.down + turn.y, -60.f, 85.f);
}

}  // namespace Orvex::StandIns
