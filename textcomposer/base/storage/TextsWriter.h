#pragma once

#include "textcomposer/base/TTextsFile.h"

#include <bitset>

namespace tessarine::texts {

using LanguageSet = std::bitset<kLanguageCount>;
inline const LanguageSet kAllLanguages = LanguageSet().set();

/// A record as the file holds it: without empty fields, languages and attributes.
[[nodiscard]] std::unique_ptr<XmlElement> recordElement(const TRecord& record,
                                                        const LanguageSet& languages = kAllLanguages);

/// Writes the whole file: `header` filled with the folders and records of the base.
Status writeTexts(const QString& path, const TTextsFile& base, const XmlElement& header,
                  const LanguageSet& languages = kAllLanguages, const BeforeReplacing& mayReplace = {});

} // namespace tessarine::texts
