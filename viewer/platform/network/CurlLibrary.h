#pragma once

#define CURL_DISABLE_TYPECHECK
#include <curl/curl.h>

namespace tessarine::viewer {

/// The libcurl functions that the game calls. Loading the library costs a noticeable share of a game's start, so it
/// waits for the first request, and a game that makes none runs without it.
class CurlLibrary {
public:
    /// Null when it is not installed.
    [[nodiscard]] static const CurlLibrary* get();

private:
    CurlLibrary() = default;
    [[nodiscard]] static void* openLibrary();
    [[nodiscard]] void* find(const char* name);

    void* m_library = openLibrary();
    bool m_complete = true;

public:
#define TESSARINE_CURL_FUNCTION(name)                                                                                  \
    decltype(&::curl_##name) name = reinterpret_cast<decltype(&::curl_##name)>(find("curl_" #name))
    TESSARINE_CURL_FUNCTION(easy_cleanup);
    TESSARINE_CURL_FUNCTION(easy_getinfo);
    TESSARINE_CURL_FUNCTION(easy_init);
    TESSARINE_CURL_FUNCTION(easy_setopt);
    TESSARINE_CURL_FUNCTION(easy_strerror);
    TESSARINE_CURL_FUNCTION(global_init);
    TESSARINE_CURL_FUNCTION(multi_add_handle);
    TESSARINE_CURL_FUNCTION(multi_cleanup);
    TESSARINE_CURL_FUNCTION(multi_info_read);
    TESSARINE_CURL_FUNCTION(multi_init);
    TESSARINE_CURL_FUNCTION(multi_perform);
    TESSARINE_CURL_FUNCTION(multi_poll);
    TESSARINE_CURL_FUNCTION(multi_remove_handle);
    TESSARINE_CURL_FUNCTION(multi_wakeup);
    TESSARINE_CURL_FUNCTION(slist_append);
    TESSARINE_CURL_FUNCTION(slist_free_all);
#undef TESSARINE_CURL_FUNCTION
};

} // namespace tessarine::viewer
