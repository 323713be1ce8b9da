#include "common/ui/ForeignWindows.h"

#include <xcb/xcb.h>

#include <cstdlib>
#include <cstring>
#include <memory>
#include <vector>

namespace tessarine {

namespace {

template <typename Reply>
auto owned(Reply* reply) {
    return std::unique_ptr<Reply, decltype(&std::free)>(reply, &std::free);
}

xcb_atom_t atom(xcb_connection_t* x, const char* name) {
    const auto request = xcb_intern_atom(x, false, static_cast<uint16_t>(std::strlen(name)), name);
    const auto reply = owned(xcb_intern_atom_reply(x, request, nullptr));
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

std::vector<uint32_t> numbersOf(xcb_connection_t* x, xcb_window_t window, const char* property) {
    constexpr uint32_t kMostNumbers = 4096;
    const auto request = xcb_get_property(x, false, window, atom(x, property), XCB_ATOM_ANY, 0, kMostNumbers);
    const auto reply = owned(xcb_get_property_reply(x, request, nullptr));
    if (!reply || reply->format != 32)
        return {};
    const auto* numbers = static_cast<const uint32_t*>(xcb_get_property_value(reply.get()));
    return {numbers, numbers + reply->value_len};
}

void activate(xcb_connection_t* x, xcb_window_t root, xcb_window_t window) {
    // Window managers obey a request that comes from the user rather than from the window's own program.
    constexpr uint32_t kAskedByUser = 2;
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = window;
    event.type = atom(x, "_NET_ACTIVE_WINDOW");
    event.data.data32[0] = kAskedByUser;
    const uint32_t mask = XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    owned(xcb_request_check(x, xcb_send_event_checked(x, false, root, mask, reinterpret_cast<const char*>(&event))));
}

} // namespace

bool raiseWindowOfProcess(qint64 processId) {
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> x(xcb_connect(nullptr, nullptr),
                                                                         &xcb_disconnect);
    if (xcb_connection_has_error(x.get()))
        return true;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(x.get())).data->root;
    const std::vector<uint32_t> windows = numbersOf(x.get(), root, "_NET_CLIENT_LIST");
    for (const xcb_window_t window : windows) {
        if (numbersOf(x.get(), window, "_NET_WM_PID") == std::vector{static_cast<uint32_t>(processId)}) {
            activate(x.get(), root, window);
            return true;
        }
    }
    // Some window managers keep no list.
    return windows.empty();
}

} // namespace tessarine
