#pragma once

#include "extensions/glue/Host.h"

namespace tessarine::extensions {

/// Fills a slot of any type with `Body::call<Result>(arguments...)`, so that a slot's type is written only in its
/// library's header.
template <typename Body>
struct Slot {
    template <typename Result, typename... Arguments>
    using Function = Result (*)(Arguments...);

    template <typename Result, typename... Arguments>
    constexpr operator Function<Result, Arguments...>() const {
        return [](Arguments... arguments) -> Result { return Body::template call<Result>(arguments...); };
    }
};

namespace slots {

struct Registering {
    template <typename Result>
    static Result call(int notification, s3eCallback callback, void* userData) {
        return static_cast<Result>(s3eEdkCallbacksRegister(notification, callback, userData));
    }
};

struct Unregistering {
    template <typename Result>
    static Result call(int notification, s3eCallback callback) {
        return static_cast<Result>(s3eEdkCallbacksUnRegister(notification, callback));
    }
};

struct AskingForError {
    template <typename Result>
    static Result call() {
        return static_cast<Result>(s3eEdkErrorGet());
    }
};

template <auto value>
struct Answering {
    template <typename Result>
    static Result call(const auto&...) {
        return static_cast<Result>(value);
    }
};

inline constexpr char kEmptyText[] = "";

} // namespace slots

inline constexpr Slot<slots::Registering> registerCallback;
inline constexpr Slot<slots::Unregistering> unregisterCallback;
inline constexpr Slot<slots::AskingForError> lastError;

// For what a platform does not offer. These ignore their arguments.
template <auto value>
inline constexpr Slot<slots::Answering<value>> always;
inline constexpr auto alwaysEmptyText = always<slots::kEmptyText>;
inline constexpr auto doesNothing = always<0>;

} // namespace tessarine::extensions
