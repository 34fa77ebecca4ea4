#pragma once

#include "engine/ui/Widgets.h"
#include "engine/video/VideoPlayer.h"

namespace Orvex {

// Lets a film play inside a picture, whatever the film's size is.
class VideoRenderTextureGenerator : public Component {
public:
    void OnEnable() override {
        const auto texture = std::make_shared<Texture>(Image({512, 512}), Texture::Filter::Flat);
        _videoPlayer->SetTarget(texture);
        _videoRawImage->SetTexture(texture);
    }
    void OnDisable() override {
        _videoPlayer->SetTarget(nullptr);
        _videoRawImage->SetTexture(nullptr);
    }
    VideoPlayer& Video() { return *_videoPlayer; }

private:
    Slot<VideoPlayer> _videoPlayer{this, "videoPlayer"};
    Slot<Picture> _videoRawImage{this, "videoRawImage"};
};

}  // namespace Orvex
