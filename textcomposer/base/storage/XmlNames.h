/*
 * Spells the short strings of a record's markup in one place, so that code which reads or writes
 * them shares the same constants. Each is an inline variable, so every source file that includes
 * the header uses one object, and QStringLiteral lays out its characters at compile time.
 */
#pragma once

// The names in a record's element, made once because a large base uses them millions of times.

#include <QString>

namespace tessarine::texts::xml {

inline const QString kRecord = QStringLiteral("t");
inline const QString kLanguage = QStringLiteral("l");
inline const QString kField = QStringLiteral("c");

// Different constants can hold the same string: kKind equals kRecord, and kDate equals kPath.
// Choose by meaning, since the string alone does not tell them apart.
inline const QString kName = QStringLiteral("n");
inline const QString kKind = QStringLiteral("t");
inline const QString kPath = QStringLiteral("d");
inline const QString kId = QStringLiteral("iid");
inline const QString kSystemId = QStringLiteral("systid");
inline const QString kSourceId = QStringLiteral("srcid");
inline const QString kSourceNamespace = QStringLiteral("srcnamespace");
inline const QString kResources = QStringLiteral("rid");
inline const QString kSlots = QStringLiteral("tps");
inline const QString kCategories = QStringLiteral("cts");
inline const QString kSid = QStringLiteral("sid");
inline const QString kOid = QStringLiteral("oid");
inline const QString kTid = QStringLiteral("tid");

inline const QString kDate = QStringLiteral("d");
inline const QString kVoiceIds = QStringLiteral("r");
inline const QString kShown = QStringLiteral("v");
inline const QString kTyped = QStringLiteral("o");

inline const QString kTextKind = QStringLiteral("text");
inline const QString kUrlKind = QStringLiteral("url");

} // namespace tessarine::texts::xml
