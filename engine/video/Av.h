/*
 * Gives the FFmpeg objects owners that free them and turns FFmpeg error codes into text.
 */
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <memory>
#include <string>

// The libraries' objects, each freed as it has to be.
namespace Engine::Av {

template <auto free>
struct Free {
    template <class T>
    void operator()(T* object) const {
        // Some of these functions take the object's address and null it, as av_frame_free does;
        // others, like sws_freeContext, take the object itself. Only the parameter is nulled, not
        // the owner's pointer.
        if constexpr (requires { free(&object); })
            free(&object);
        else
            free(object);
    }
};
using Codec = std::unique_ptr<AVCodecContext, Free<avcodec_free_context>>;
using Packet = std::unique_ptr<AVPacket, Free<av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, Free<av_frame_free>>;
using Scaler = std::unique_ptr<SwsContext, Free<sws_freeContext>>;
using Resampler = std::unique_ptr<SwrContext, Free<swr_free>>;

inline std::string ErrorText(int code) {
    char text[AV_ERROR_MAX_STRING_SIZE] = "";
    av_strerror(code, text, sizeof text);
    return text;
}

}  // namespace Engine::Av
