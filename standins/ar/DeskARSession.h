#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/remote/RemoteConnection.h"

namespace Orvex::StandIns {

// For an app that runs at a desk: what the phone at the other end of the remote link sees and finds.
class DeskARSession : public Sightframe::IARSession {
public:
    explicit DeskARSession(Engine::Container& scope, const Sightframe::Guid& stage = Sightframe::Guid::New());
    ~DeskARSession() override;

    void Run(const Sightframe::ARWorldTrackingConfiguration& configuration,
             Sightframe::RunOptions options = Sightframe::RunOptions::None) override;
    void Pause() override;
    void AddAnchor(const Sightframe::ARAnchor& anchor) override;
    void RemoveAnchor(const Sightframe::ARAnchor& anchor) override;
    Sightframe::ModelParams MonoDepthModelParams() override { return _modelParams; }
    void SetWorldScale(float scale);

private:
    void Take(const Sightframe::ARFrame::Serialized& frame);
    template <class Message>
    void HearAnchors(
        Engine::HandlerList<IARSession&, const Sightframe::Anchors&> Sightframe::SessionEvents::*event);

    Sightframe::RemoteConnection& _link;
    Sightframe::ModelParams _modelParams;
    bool _hasPictures = false;
};

}  // namespace Orvex::StandIns
