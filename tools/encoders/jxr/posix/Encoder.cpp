/*
 * Gives the encoder's bare name, which QProcess looks up in PATH.
 */
#include "tools/encoders/jxr/Encoder.h"

QString jxrlibEncoder() {
    return "JxrEncApp";
}
