#pragma once

#include <QString>

/// The path or name of jxrlib's encoder.
[[nodiscard]] QString jxrlibEncoder();
