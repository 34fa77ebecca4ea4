/*
 * Decodes a film's pictures and sound and hands them out as timed pieces: RGBA images at the size
 * asked for and mono float samples at kSampleRate. Read pulls frames through NextFrame, which
 * feeds the container's packets to the decoders, and converts only those that end after the time
 * asked for. Both tracks share one packet and one frame, so a decoded frame has to be used before
 * the next is pulled.
 */
#include "engine/video/Film.h"

#include <cstdio>

#include "engine/audio/Synth.h"
#include "engine/video/Av.h"

namespace Engine {

struct Film::Parts {
    std::unique_ptr<FILE, int (*)(FILE*)> file{nullptr, std::fclose};
    AVIOContext* io = nullptr;
    AVFormatContext* format = nullptr;
    struct Track {
        AVStream* stream = nullptr;
        Av::Codec codec;
    } pictures, sound;
    Av::Packet packet{av_packet_alloc()};
    Av::Frame frame{av_frame_alloc()};
    Av::Scaler scaler;
    Av::Resampler resampler;
    bool over = false;

    // Runs before the members go, so the file is still open. The format goes first because it
    // reads through io, which the library leaves to its caller. The buffer is taken from io since
    // the library may have replaced the one it was given.
    ~Parts() {
        avformat_close_input(&format);
        if (io) av_freep(&io->buffer);
        avio_context_free(&io);
    }

    // Zero, or why not.
    int Open() {
        constexpr int kBuffer = 1 << 16;
        const auto read = [](void* self, uint8_t* to, int size) {
            const size_t got = std::fread(to, 1, size_t(size), static_cast<FILE*>(self));
            return got ? int(got) : AVERROR_EOF;
        };
        const auto seek = [](void* self, int64_t place, int from) -> int64_t {
            auto* file = static_cast<FILE*>(self);
            // AVSEEK_SIZE asks for the file's length, not for a move, so the old place is restored
            // after measuring.
            if (from != AVSEEK_SIZE) return fseeko(file, place, from & ~AVSEEK_FORCE) ? -1 : ftello(file);
            const off_t here = ftello(file);
            fseeko(file, 0, SEEK_END);
            const off_t size = ftello(file);
            fseeko(file, here, SEEK_SET);
            return size;
        };
        io = avio_alloc_context(static_cast<uint8_t*>(av_malloc(kBuffer)), kBuffer, 0, file.get(), read,
                                nullptr, seek);
        format = avformat_alloc_context();
        format->pb = io;
        // Refuses further files that a container may name, so the film is read only through the
        // callbacks above.
        format->io_open = [](AVFormatContext*, AVIOContext**, const char*, int, AVDictionary**) {
            return AVERROR(EACCES);
        };
        AVDictionary* options = nullptr;
        av_dict_set(&options, "format_whitelist", "mov,mp4,m4a,3gp,3g2,mj2,matroska,webm", 0);
        const int opened = avformat_open_input(&format, "", nullptr, &options);
        av_dict_free(&options);
        if (opened < 0) return opened;
        if (const int found = avformat_find_stream_info(format, nullptr); found < 0) return found;
        OpenTrack(sound, AVMEDIA_TYPE_AUDIO);  // a film may be silent
        return OpenTrack(pictures, AVMEDIA_TYPE_VIDEO);
    }

    int OpenTrack(Track& track, AVMediaType type) {
        const AVCodec* decoder = nullptr;
        const int index = av_find_best_stream(format, type, -1, -1, &decoder, 0);
        if (index < 0) return index;
        AVStream* stream = format->streams[index];
        Av::Codec codec(avcodec_alloc_context3(decoder));
        avcodec_parameters_to_context(codec.get(), stream->codecpar);
        codec->thread_count = 0;  // as many as the machine has
        // Limits the product, not the sides: 7680 by 2160 is 16,588,800 pixels and fits under
        // 16,777,216, while 7680 by 4320 does not.
        codec->max_pixels = 4096 * 4096;
        if (const int opened = avcodec_open2(codec.get(), decoder, nullptr); opened < 0) return opened;
        // Filled only once the decoder is open, so a null codec marks a track to pass over.
        track = {stream, std::move(codec)};
        return 0;
    }

    double Start() const {
        return format->start_time == AV_NOPTS_VALUE ? 0 : double(format->start_time) / AV_TIME_BASE;
    }

    // The next frame of either track; null after the last.
    Track* NextFrame() {
        // Empties both decoders before reading on, so they have room for the next packet. At the
        // end, or on a read error, each gets a null packet, which makes it give up the frames it
        // held back; null is returned once both are empty.
        for (;;) {
            for (Track* track : {&pictures, &sound})
                if (track->codec && avcodec_receive_frame(track->codec.get(), frame.get()) == 0) return track;
            if (over) return nullptr;
            over = av_read_frame(format, packet.get()) < 0;
            for (Track* track : {&pictures, &sound})
                if (track->codec && (over || packet->stream_index == track->stream->index))
                    avcodec_send_packet(track->codec.get(), over ? nullptr : packet.get());
            av_packet_unref(packet.get());
        }
    }

    Image Picture(glm::ivec2 size) {
        // The call may free the old scaler and make another, so ownership is released first;
        // otherwise it would be freed twice.
        scaler.reset(sws_getCachedContext(scaler.release(), frame->width, frame->height,
                                          AVPixelFormat(frame->format), size.x, size.y, AV_PIX_FMT_RGBA,
                                          SWS_BILINEAR, nullptr, nullptr, nullptr));
        Image picture;
        picture.size = size;
        const size_t bytes = size_t(size.x) * size_t(size.y) * 4;
        picture.pixels.reserve(bytes + 64);  // the scaler may write past the end of a row
        picture.pixels.resize(bytes);
        uint8_t* const rows[] = {picture.pixels.data()};
        const int widths[] = {size.x * 4};
        if (scaler) sws_scale(scaler.get(), frame->data, frame->linesize, 0, frame->height, rows, widths);
        return picture;
    }

    std::vector<float> Sound() {
        // Built from the first sound frame and kept, since it can carry samples over from one
        // frame to the next.
        if (!resampler) {
            AVChannelLayout mono = AV_CHANNEL_LAYOUT_MONO;
            SwrContext* made = nullptr;
            swr_alloc_set_opts2(&made, &mono, AV_SAMPLE_FMT_FLT, kSampleRate, &frame->ch_layout,
                                AVSampleFormat(frame->format), frame->sample_rate, 0, nullptr);
            resampler.reset(made);
            if (swr_init(made) < 0) return {};
        }
        // An upper bound, cut down to the real count below; an error counts as no samples.
        std::vector<float> samples(
            size_t(std::max(swr_get_out_samples(resampler.get(), frame->nb_samples), 0)));
        auto* to = reinterpret_cast<uint8_t*>(samples.data());
        const int count = swr_convert(resampler.get(), &to, int(samples.size()),
                                      const_cast<const uint8_t**>(frame->extended_data), frame->nb_samples);
        samples.resize(size_t(std::max(count, 0)));
        return samples;
    }
};

Film::Film(std::unique_ptr<Parts> parts) : _parts(std::move(parts)) {}
Film::~Film() = default;

std::unique_ptr<Film> Film::Open(const std::filesystem::path& file, std::string& error) {
    av_log_set_level(AV_LOG_QUIET);
    auto parts = std::make_unique<Parts>();
    parts->file.reset(std::fopen(file.c_str(), "rb"));
    const int wrong = parts->file ? parts->Open() : AVERROR(errno);
    if (wrong >= 0) return std::unique_ptr<Film>(new Film(std::move(parts)));
    error = Av::ErrorText(wrong);
    return nullptr;
}

double Film::Length() const {
    const int64_t length = _parts->format->duration;
    return length == AV_NOPTS_VALUE ? 0 : double(length) / AV_TIME_BASE;
}

// Needs no null check, since Open fails without a picture track.
glm::ivec2 Film::Size() const { return {_parts->pictures.codec->width, _parts->pictures.codec->height}; }

bool Film::HasSound() const { return _parts->sound.codec != nullptr; }

std::optional<Film::Piece> Film::Read(double from, glm::ivec2 size) {
    while (const Parts::Track* track = _parts->NextFrame()) {
        const AVFrame& frame = *_parts->frame;
        const bool isPicture = track == &_parts->pictures;
        const double unit = av_q2d(track->stream->time_base);
        const double rate = av_q2d(track->stream->avg_frame_rate);
        Piece piece;
        // With a unit of 1/90000, a stamp of 135000 is 1.5 s; in a film that starts at 1 s it
        // becomes 0.5 s.
        piece.time = double(frame.best_effort_timestamp) * unit - _parts->Start();
        // 1024 samples at 48000 Hz last about 0.021 s. A picture without a duration of its own
        // takes 1 / rate, or 0.04 s if the rate is unknown too.
        piece.end = piece.time + (!isPicture               ? double(frame.nb_samples) / frame.sample_rate
                                  : frame.pkt_duration > 0 ? double(frame.pkt_duration) * unit
                                  : rate > 0               ? 1 / rate
                                                           : 0.04);
        // A piece that spans from is kept, so its time may lie before from.
        if (piece.end <= from) continue;
        if (isPicture)
            piece.picture = _parts->Picture(size);
        else if ((piece.sound = _parts->Sound()).empty())
            continue;
        return piece;
    }
    return std::nullopt;
}

void Film::Seek(double time) {
    const auto place = int64_t((time + _parts->Start()) * AV_TIME_BASE);
    // Place is also the upper limit, so this lands at or before it; a Read from the same time then
    // drops the lead-in.
    avformat_seek_file(_parts->format, -1, std::numeric_limits<int64_t>::min(), place, place, 0);
    // Flushing drops frames from the old place and lets a decoder that has reached its end take
    // packets again.
    for (Parts::Track* track : {&_parts->pictures, &_parts->sound})
        if (track->codec) avcodec_flush_buffers(track->codec.get());
    _parts->resampler.reset();
    _parts->over = false;
}

}  // namespace Engine
