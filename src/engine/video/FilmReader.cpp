/*
 * Reads a video from memory with FFmpeg and turns its pictures into RGBA. Open connects the format
 * reader to the string through Read and Seek and sets up a decoder for the best video stream. Next
 * takes a picture out of the decoder and calls Feed when the decoder wants more data. Time and
 * Draw use the frame that Next left, so they need a call of Next that returned true. Rewind resets
 * both the position and the decoder.
 */
#include "engine/video/FilmReader.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cstring>
#include <limits>
#include <stdexcept>

namespace Engine {
namespace {

constexpr int MostWidth = 1920;

/// Frees an object with one of the library's functions that take a pointer to the pointer.
template <auto Free>
struct Freed {
    template <class Part>
    void operator()(Part* part) const {
        Free(&part);
    }
};

void Expect(bool success) {
    if (!success) throw std::runtime_error("the file isn't a readable video");
}

// Frees the buffer that the context holds at the end, since the library may have replaced the one
// it was given.
void FreeInput(AVIOContext** input) {
    av_freep(&(*input)->buffer);
    avio_context_free(input);
}

}  // namespace

// The library keeps a pointer to this object for Read and Seek, so it must not move. Members are
// destroyed from last to first, so the format goes before the input that it reads from.
struct FilmReader::Parts {
    std::string file;
    size_t at = 0;
    std::unique_ptr<AVIOContext, Freed<FreeInput>> input;
    std::unique_ptr<AVFormatContext, Freed<avformat_close_input>> format;
    std::unique_ptr<AVCodecContext, Freed<avcodec_free_context>> decoder;
    std::unique_ptr<AVPacket, Freed<av_packet_free>> packet{av_packet_alloc()};
    std::unique_ptr<AVFrame, Freed<av_frame_free>> frame{av_frame_alloc()};
    const AVStream* stream = nullptr;
    /// True once the decoder has received the whole file.
    bool isRead = false;

    static int Read(void* self, uint8_t* out, int count) {
        auto& parts = *static_cast<Parts*>(self);
        // With 10 bytes left and a count of 65536, this gives 10, and the next call reports the
        // end of the file.
        const size_t size = std::min(size_t(count), parts.file.size() - parts.at);
        std::memcpy(out, parts.file.data() + parts.at, size);
        parts.at += size;
        return size == 0 ? AVERROR_EOF : int(size);
    }
    static int64_t Seek(void* self, int64_t offset, int whence) {
        auto& parts = *static_cast<Parts*>(self);
        const auto size = int64_t(parts.file.size());
        if (whence == AVSEEK_SIZE) return size;
        const int64_t to = whence == SEEK_CUR   ? int64_t(parts.at) + offset
                           : whence == SEEK_END ? size + offset
                                                : offset;
        if (to < 0 || to > size) return AVERROR(EINVAL);
        parts.at = size_t(to);
        return to;
    }

    void Open() {
        constexpr int BufferSize = 1 << 16;
        input.reset(avio_alloc_context(static_cast<uint8_t*>(av_malloc(BufferSize)), BufferSize, 0, this, &Parts::Read,
                                       nullptr, &Parts::Seek));
        AVFormatContext* context = avformat_alloc_context();
        context->pb = input.get();
        // A video may refer to other files. Don't let it open them.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", "none", 0);
        const int opened = avformat_open_input(&context, nullptr, nullptr, &options);
        av_dict_free(&options);
        Expect(opened == 0);
        // Taken over only now, because a failed avformat_open_input frees the context itself.
        format.reset(context);
        Expect(avformat_find_stream_info(context, nullptr) >= 0);
        const AVCodec* codec = nullptr;
        const int index = av_find_best_stream(context, AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0);
        Expect(index >= 0 && codec);
        stream = context->streams[index];
        decoder.reset(avcodec_alloc_context3(codec));
        Expect(avcodec_parameters_to_context(decoder.get(), stream->codecpar) >= 0);
        Expect(avcodec_open2(decoder.get(), codec, nullptr) == 0);
    }

    /// Passes the next picture's data to the decoder.
    void Feed() {
        while (av_read_frame(format.get(), packet.get()) >= 0) {
            const bool isPicture = packet->stream_index == stream->index;
            if (isPicture) avcodec_send_packet(decoder.get(), packet.get());
            av_packet_unref(packet.get());
            if (isPicture) return;
        }
        isRead = true;
        // A null packet tells the decoder to hand out the pictures that it still holds back.
        avcodec_send_packet(decoder.get(), nullptr);
    }
};

FilmReader::FilmReader(std::string file) : parts(std::make_unique<Parts>()) {
    parts->file = std::move(file);
    parts->Open();
}

FilmReader::~FilmReader() = default;

double FilmReader::Duration() const {
    const int64_t duration = parts->format->duration;
    // The library counts in microseconds here, so 2500000 gives 2.5. Its value for an unknown
    // duration is negative and thus becomes infinity as well.
    return duration > 0 ? double(duration) / AV_TIME_BASE : std::numeric_limits<double>::infinity();
}

bool FilmReader::Next() {
    for (;;) {
        const int received = avcodec_receive_frame(parts->decoder.get(), parts->frame.get());
        if (received == 0) return true;
        // EAGAIN means that the decoder needs more data. Once it has received everything, Feed
        // can't help any more, so the loop has to end.
        if (received != AVERROR(EAGAIN) || parts->isRead) return false;
        parts->Feed();
    }
}

double FilmReader::Time() const {
    // Times count from the start of the stream. With a start of 900, a timestamp of 180900 and
    // units of 1/90000 second, the result is 2.
    const int64_t begin = parts->stream->start_time == AV_NOPTS_VALUE ? 0 : parts->stream->start_time;
    const int64_t time = parts->frame->best_effort_timestamp;
    return time == AV_NOPTS_VALUE ? 0 : double(time - begin) * av_q2d(parts->stream->time_base);
}

Picture FilmReader::Draw() const {
    const AVFrame& frame = *parts->frame;
    const int width = std::min(frame.width, MostWidth);
    // 3840 x 2160 becomes 1920 x 1080. The product is taken in 64 bits so that it can't overflow,
    // and a very flat picture keeps at least one row.
    Picture picture(width, std::max(int(int64_t(frame.height) * width / frame.width), 1));
    SwsContext* scaler = sws_getContext(frame.width, frame.height, AVPixelFormat(frame.format), picture.width,
                                        picture.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    Expect(scaler != nullptr);
    // The scaler writes whole blocks of 16 pixels. Give it rows with room for them, because those of a Picture end with
    // the last pixel.
    constexpr int Block = 16;
    // Rounds up to a multiple of 16: 1000 becomes 1008.
    const int row = (picture.width + Block - 1) / Block * Block;
    std::vector<uint32_t> rows(size_t(row) * size_t(picture.height));
    uint8_t* const out[] = {reinterpret_cast<uint8_t*>(rows.data())};
    const int steps[] = {row * int(sizeof(uint32_t))};
    sws_scale(scaler, frame.data, frame.linesize, 0, frame.height, out, steps);
    sws_freeContext(scaler);
    for (int y = 0; y < picture.height; ++y) {  // a Picture's rows start at the bottom
        std::copy_n(&rows[size_t(y) * size_t(row)], picture.width, &picture.At(0, picture.height - 1 - y));
    }
    return picture;
}

void FilmReader::Rewind() {
    av_seek_frame(parts->format.get(), -1, 0, AVSEEK_FLAG_BACKWARD);
    // Drops pictures from before the jump and lets a decoder that has reached its end take packets
    // again.
    avcodec_flush_buffers(parts->decoder.get());
    parts->isRead = false;
}

}  // namespace Engine
