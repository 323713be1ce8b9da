#include "common/formats/xml/XmlText.h"
#include "levelcomposer/editors/core/EffectArchive.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/archives/Zip.h"
#include "tests/support/qt/QtTesting.h"

namespace tessarine::fuzz {
namespace {

/// Each package is several files, and more of them find nothing new.
constexpr int kMostEffects = 3;

void packEveryEffect(const QByteArray& zip) {
    const test::QtTemporaryFolder folder;
    const auto archive = level::EffectArchive::open(folder.write("in/fx.eff", zip));
    for (int effect = 0; archive && effect < std::min((*archive)->effectNames().size(), kMostEffects); ++effect) {
        if (const auto package = (*archive)->buildExportRes(effect)) {
            EXPECT_TRUE(readXmlFile(package->imagesBasePath));
        }
    }
    EXPECT_THAT(folder.files(), testing::ElementsAre("in/fx.eff"));
}

} // namespace

void effect(std::string_view input) {
    const QByteArray bytes(input.data(), static_cast<int>(input.size()));
    // A changed byte fails an entry's checksum, so a description is also taken bare and put into a sound archive.
    packEveryEffect(bytes.startsWith('<') ? test::zipOf({{"spark.png", test::pngOf({2, 2})}, {"fx.xml", bytes}})
                                          : bytes);
}

} // namespace tessarine::fuzz
