#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <vector>

namespace tessarine::viewer {

/// The FFmpeg functions that the game calls. Loading these libraries takes longer than the whole start of a game, so it
/// waits for the first clip that needs them, and a game without such clips runs without them.
class AvLibraries {
public:
    /// Null when they are not installed.
    [[nodiscard]] static const AvLibraries* get();

private:
    AvLibraries() = default;
    [[nodiscard]] static std::vector<void*> openLibraries();
    [[nodiscard]] void* find(const char* name);

    std::vector<void*> m_libraries = openLibraries();
    bool m_complete = true;

public:
#define TESSARINE_AV_FUNCTION(name) decltype(&::name) name = reinterpret_cast<decltype(&::name)>(find(#name))
    TESSARINE_AV_FUNCTION(av_channel_layout_default);
    TESSARINE_AV_FUNCTION(av_dict_free);
    TESSARINE_AV_FUNCTION(av_dict_set);
    TESSARINE_AV_FUNCTION(av_find_best_stream);
    TESSARINE_AV_FUNCTION(av_frame_alloc);
    TESSARINE_AV_FUNCTION(av_frame_free);
    TESSARINE_AV_FUNCTION(av_frame_move_ref);
    TESSARINE_AV_FUNCTION(av_frame_unref);
    TESSARINE_AV_FUNCTION(av_log_set_level);
    TESSARINE_AV_FUNCTION(av_max_alloc);
    TESSARINE_AV_FUNCTION(av_new_packet);
    TESSARINE_AV_FUNCTION(av_packet_alloc);
    TESSARINE_AV_FUNCTION(av_packet_free);
    TESSARINE_AV_FUNCTION(av_packet_unref);
    TESSARINE_AV_FUNCTION(av_read_frame);
    TESSARINE_AV_FUNCTION(av_seek_frame);
    TESSARINE_AV_FUNCTION(avcodec_alloc_context3);
    TESSARINE_AV_FUNCTION(avcodec_find_decoder);
    TESSARINE_AV_FUNCTION(avcodec_flush_buffers);
    TESSARINE_AV_FUNCTION(avcodec_free_context);
    TESSARINE_AV_FUNCTION(avcodec_open2);
    TESSARINE_AV_FUNCTION(avcodec_parameters_to_context);
    TESSARINE_AV_FUNCTION(avcodec_receive_frame);
    TESSARINE_AV_FUNCTION(avcodec_send_packet);
    TESSARINE_AV_FUNCTION(avformat_close_input);
    TESSARINE_AV_FUNCTION(avformat_find_stream_info);
    TESSARINE_AV_FUNCTION(avformat_open_input);
    TESSARINE_AV_FUNCTION(swr_alloc);
    TESSARINE_AV_FUNCTION(swr_convert_frame);
    TESSARINE_AV_FUNCTION(swr_free);
    TESSARINE_AV_FUNCTION(sws_freeContext);
    TESSARINE_AV_FUNCTION(sws_getCachedContext);
    TESSARINE_AV_FUNCTION(sws_scale_frame);
#undef TESSARINE_AV_FUNCTION
};

} // namespace tessarine::viewer
