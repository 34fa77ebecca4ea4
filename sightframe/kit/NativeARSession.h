#pragma once

#include "sightframe/kit/ARSession.h"

namespace Sightframe {

// Over the phone's engine. What comes from its threads waits for the next frame of the game, and is let go of
// when the session has ended by then.
class NativeARSession : public IARSession {
public:
    NativeARSession(ARSession& hub, ArEngine& engine, const Guid& stageIdentifier = Guid::New());
    // With the hub and the engine of that scope.
    static Own<NativeARSession> Create(Container& scope);
    ~NativeARSession() override;

    void Run(const ARWorldTrackingConfiguration& configuration,
             RunOptions options = RunOptions::None) override;
    void Pause() override;
    void AddAnchor(const ARAnchor& anchor) override;
    void RemoveAnchor(const ARAnchor& anchor) override;
    ModelParams MonoDepthModelParams() override;

private:
    // A function for other threads that has the session take what it is called with.
    template <class... Payload>
    std::function<void(Payload...)> OnMainThread(void (NativeARSession::*take)(Payload...));
    void TakeFrame(std::shared_ptr<EngineFrame> frame);
    void TakeDepth(ARFrame& frame, const DisparityBuffer& depth);
    void TakeCamera(std::shared_ptr<const EngineCamera> camera);
    template <auto event>
    void TakeAnchors(Anchors anchors);
    template <auto event>
    void TakeMaps(Maps maps);
    template <auto event>
    void TakeWord();
    void TakeError(ARError error) { HasFailed(error); }

    ArEngine& _device;
    MainThreadQueue& _queue;
    const std::shared_ptr<NativeARSession*> _self = std::make_shared<NativeARSession*>(this);
    const EngineMemory::Share _held{104'857'600};
    std::optional<ModelParams> _modelParams;
    std::unique_ptr<MonoDepthPointCloudGenerator> _pointCloudGenerator;
    std::unique_ptr<MonoDepthWalkablePlaneGenerator> _walkablePlaneGenerator;
    std::unique_ptr<EngineSession> _engine;
};

}  // namespace Sightframe
