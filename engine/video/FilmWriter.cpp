/*
 * Encodes pictures as H.264 and sound as AAC and interleaves both into one MP4 file through
 * FFmpeg. Create opens the encoders and writes the header; the two Add methods then fill the
 * reused frame of their track, and Encode passes it through the codec and writes the packets that
 * come out. Failures after Create don't interrupt the work: the first one is kept and Finish
 * reports it. Finish has to come last and once, since it drains the encoders and writes the index.
 */
#include "engine/video/FilmWriter.h"

#include "engine/audio/Synth.h"
#include "engine/video/Av.h"

namespace Engine {

struct FilmWriter::Parts {
    struct Track {
        AVStream* stream = nullptr;
        Av::Codec codec;
        Av::Frame frame{av_frame_alloc()};
        int64_t next = 0;  // in the codec's time base
    } pictures, sound;
    AVFormatContext* format = nullptr;
    Av::Packet packet{av_packet_alloc()};
    Av::Scaler scaler;
    std::vector<float> waiting;  // less than the codec takes at once
    int wrong = 0;               // the first failure

    // Also runs after a failed Open, when format or its pb may still be null; both calls accept
    // that. After Finish pb is null already, so nothing is closed twice.
    ~Parts() {
        if (format) avio_closep(&format->pb);
        avformat_free_context(format);
    }

    int Open(const std::filesystem::path& file, glm::ivec2 size, int rate) {
        const std::string place = "file:" + file.string();
        if (const int made = avformat_alloc_output_context2(&format, nullptr, "mp4", place.c_str()); made < 0)
            return made;
        format->flags |= AVFMT_FLAG_BITEXACT;
        const auto openPictures = [&](AVCodecContext& codec) {
            // 4:2:0 colour has one sample for two by two pixels, so both sides must be even: 65
            // becomes 64.
            codec.width = size.x & ~1;
            codec.height = size.y & ~1;
            codec.pix_fmt = AV_PIX_FMT_YUV420P;
            codec.time_base = {1, rate};
            codec.framerate = {rate, 1};
            codec.gop_size = rate;  // so that one can jump to every second
            av_opt_set(codec.priv_data, "crf", "27", 0);
            av_opt_set(codec.priv_data, "preset", "slow", 0);
        };
        const auto openSound = [](AVCodecContext& codec) {
            codec.sample_fmt = AV_SAMPLE_FMT_FLTP;
            codec.sample_rate = kSampleRate;
            codec.time_base = {1, kSampleRate};
            codec.bit_rate = 64000;
            codec.ch_layout = AV_CHANNEL_LAYOUT_MONO;
        };
        if (const int opened = OpenTrack(pictures, AV_CODEC_ID_H264, openPictures); opened < 0) return opened;
        if (const int opened = OpenTrack(sound, AV_CODEC_ID_AAC, openSound); opened < 0) return opened;

        AVFrame& picture = *pictures.frame;
        picture.width = pictures.codec->width;
        picture.height = pictures.codec->height;
        picture.format = AV_PIX_FMT_YUV420P;
        AVFrame& bit = *sound.frame;
        // The encoder sets frame_size when it is opened, so the buffers can only be made after
        // both OpenTrack calls.
        bit.nb_samples = sound.codec->frame_size;
        bit.format = AV_SAMPLE_FMT_FLTP;
        bit.sample_rate = kSampleRate;
        bit.ch_layout = AV_CHANNEL_LAYOUT_MONO;
        for (AVFrame* frame : {&picture, &bit})
            if (const int got = av_frame_get_buffer(frame, 0); got < 0) return got;

        // Nothing is created on disk until here, so an encoder that is missing or refuses its
        // settings leaves no file behind.
        if (const int opened = avio_open(&format->pb, place.c_str(), AVIO_FLAG_WRITE); opened < 0)
            return opened;
        AVDictionary* options = nullptr;
        av_dict_set(&options, "movflags", "+faststart", 0);
        const int begun = avformat_write_header(format, &options);
        av_dict_free(&options);
        return begun;
    }

    template <class Prepare>
    int OpenTrack(Track& track, AVCodecID id, Prepare prepare) {
        const AVCodec* encoder = avcodec_find_encoder(id);
        if (!encoder) return AVERROR_ENCODER_NOT_FOUND;
        track.codec.reset(avcodec_alloc_context3(encoder));
        prepare(*track.codec);
        // MP4 keeps the codec's parameters in its header instead of in the packets; the flag has
        // to be set before the codec is opened.
        track.codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
        if (const int opened = avcodec_open2(track.codec.get(), encoder, nullptr); opened < 0) return opened;
        track.stream = avformat_new_stream(format, nullptr);
        // Only a wish: avformat_write_header may choose another time base, which is why Encode
        // rescales the packets.
        track.stream->time_base = track.codec->time_base;
        return avcodec_parameters_from_context(track.stream->codecpar, track.codec.get());
    }

    void Check(int result) {
        if (result < 0 && !wrong) wrong = result;
    }

    // Without a frame: what the codec still has.
    void Encode(Track& track, AVFrame* frame) {
        Check(avcodec_send_frame(track.codec.get(), frame));
        // The encoder may hold frames back to compress them together, so one frame can yield no
        // packet or several.
        while (avcodec_receive_packet(track.codec.get(), packet.get()) == 0) {
            packet->stream_index = track.stream->index;
            av_packet_rescale_ts(packet.get(), track.codec->time_base, track.stream->time_base);
            Check(av_interleaved_write_frame(format, packet.get()));
        }
    }

    void EncodeSound(std::span<const float> samples) {
        AVFrame& frame = *sound.frame;
        // The encoder may still hold the buffer of the last frame; then this gives the frame a new
        // one.
        Check(av_frame_make_writable(&frame));
        auto* to = reinterpret_cast<float*>(frame.data[0]);
        // At most frame_size samples may come in; a shorter rest is filled up with silence. With a
        // frame of 1024, 452 samples get 572 zeros.
        std::fill(std::ranges::copy(samples, to).out, to + sound.codec->frame_size, 0.f);
        frame.pts = sound.next;
        sound.next += sound.codec->frame_size;
        Encode(sound, &frame);
    }
};

FilmWriter::FilmWriter(std::unique_ptr<Parts> parts) : _parts(std::move(parts)) {}
FilmWriter::~FilmWriter() = default;

std::unique_ptr<FilmWriter> FilmWriter::Create(const std::filesystem::path& file, glm::ivec2 size,
                                               int picturesPerSecond, std::string& error) {
    av_log_set_level(AV_LOG_QUIET);
    auto parts = std::make_unique<Parts>();
    const int wrong = parts->Open(file, size, picturesPerSecond);
    if (wrong >= 0) return std::unique_ptr<FilmWriter>(new FilmWriter(std::move(parts)));
    error = Av::ErrorText(wrong);
    return nullptr;
}

void FilmWriter::Add(const Image& picture) {
    Parts& parts = *_parts;
    AVFrame& frame = *parts.pictures.frame;
    parts.Check(av_frame_make_writable(&frame));
    // The old context is released because this call either frees it or hands it back: it is kept
    // while the picture's size stays the same.
    parts.scaler.reset(sws_getCachedContext(parts.scaler.release(), picture.size.x, picture.size.y,
                                            AV_PIX_FMT_RGBA, frame.width, frame.height, AV_PIX_FMT_YUV420P,
                                            SWS_BICUBIC, nullptr, nullptr, nullptr));
    const uint8_t* const rows[] = {picture.pixels.data()};
    const int widths[] = {picture.size.x * 4};
    if (parts.scaler)
        sws_scale(parts.scaler.get(), rows, widths, 0, picture.size.y, frame.data, frame.linesize);
    frame.pts = parts.pictures.next++;
    parts.Encode(parts.pictures, &frame);
}

void FilmWriter::Add(std::span<const float> sound) {
    Parts& parts = *_parts;
    parts.waiting.insert(parts.waiting.end(), sound.begin(), sound.end());
    std::span<const float> left = parts.waiting;
    // `left` is a view into `waiting`, so the used samples are erased only after the loop. With a
    // frame of 1024, 2500 samples make two frames and 452 stay waiting.
    for (const auto size = size_t(parts.sound.codec->frame_size); left.size() >= size;
         left = left.subspan(size))
        parts.EncodeSound(left.first(size));
    parts.waiting.erase(parts.waiting.begin(), parts.waiting.end() - ptrdiff_t(left.size()));
}

bool FilmWriter::Finish() {
    Parts& parts = *_parts;
    if (!parts.waiting.empty()) parts.EncodeSound(parts.waiting);
    // A null frame drains the codec, which takes no more frames after that; the trailer has to
    // wait for these last packets.
    for (Parts::Track* track : {&parts.pictures, &parts.sound}) parts.Encode(*track, nullptr);
    parts.Check(av_write_trailer(parts.format));
    parts.Check(avio_closep(&parts.format->pb));
    return !parts.wrong;
}

}  // namespace Engine
