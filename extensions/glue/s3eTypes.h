#pragma once

// The basic types of every extension's interface. Games include the extensions' headers as C++.

#include <cstddef>
#include <cstdint>

using int16 = std::int16_t;
using uint16 = std::uint16_t;
using int32 = std::int32_t;
using uint32 = std::uint32_t;
using int64 = std::int64_t;
using s3eBool = std::uint8_t;
using s3e_size_t = std::size_t;

enum s3eResult : int32 { S3E_RESULT_SUCCESS = 0, S3E_RESULT_ERROR = 1 };

/// A game's callback. What `systemData` points at is the game's to read only during the call.
using s3eCallback = int32 (*)(void* systemData, void* userData);
