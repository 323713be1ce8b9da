#pragma once

namespace tessarine {

/// Has the program keep so much of the memory that it frees for what it needs next. Left to itself the C library hands
/// larger pieces back to the system, and a game or an export asks for them anew many times a second.
void keepFreedMemory(int megabytes);

} // namespace tessarine
