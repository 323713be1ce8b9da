/*
 * Translates between the export's parameters and a command line of alternating keys and values.
 * `parse` turns the arguments into a map and takes the project's path out of it, `fromMap` fills
 * the settings from that map, and `toArguments` writes a line that `parse` can read again. Reading
 * and writing both go through `visitKeys`, so they cannot disagree about a key.
 */
#include "export/pipeline/ExportParams.h"

namespace tessarine::exporting {

namespace {

constexpr char kProjectPathKey[] = "project_path";
constexpr char kCurrentLayoutKey[] = "CurrentLayoutName";
constexpr char kFromAssetComposerKey[] = "exportFromAssetComposer";
constexpr char kListSeparator[] = "/////";

// The only list of keys that ties each to its member; the member's type selects the conversion.
// Keys must match to the letter, so one with an odd spelling has to keep it, or command lines that
// use it lose their effect without a message.
template <typename Params, typename Visit>
void visitKeys(Params& params, Visit visit) {
    auto& settings = params.settings;
    visit("path", settings.exportRoot);
    visit("mode", settings.mode);
    visit("ReleaseMode", settings.releaseMode);
    visit("platformTypeId", settings.platformTypeId);
    visit("packResources", settings.packResources);
    visit("TextureSize", settings.textureSize);
    visit("TextureQuality", settings.textureQuality);
    visit("OptimizationIndex", settings.textureOptimization);
    visit("ConverToPVRFormat", settings.convertToPvr);
    visit("JpegQuality", settings.jpegQuality);
    visit("CheckedLayoutNames", settings.checkedLayoutNames);
    visit("PackProfileIndex", settings.packProfileIndex);
    visit("ForceContainerSettings", settings.forceContainerSettings);
    visit("PreloadProfileIndex", settings.preloadProfileIndex);
    visit("DynPackResources", settings.packDynamicResources);
    visit("IncrementalExport", settings.incrementalExport);
    visit("ExpressExport", settings.expressExport);
    visit("ImgColorCorrosion", settings.imgColorCorrosion);
    visit("AssetComposerReadMode", settings.assetComposerReadMode);
    visit("LaunchDefaultBuild", settings.exportCurrentLayoutOnly);
    visit("UpdateImgMasks", settings.updateImgMasks);
    visit("ExportType", settings.exportType);
    visit("CheckedPacksNames", settings.checkedPackNames);
    visit("dontUseExportForIncrementalExport", settings.dontUseForIncrementalExport);
    visit("DatMaxSize", settings.datMaxSize);
    visit("AddPacksResourcesExclude", settings.addPacksResourcesExclude);
    visit("TextsExportType", settings.textsExportType);
    visit("DontPatckExtResources", settings.dontPackExternalResources);
    visit(kCurrentLayoutKey, params.currentLayoutName);
    visit(kFromAssetComposerKey, params.fromAssetComposer);
    visit("isScriptToBeLaunchedAfterwards", params.launchScriptAfterwards);
}

// Only "true" in lower case is true; "1" and "True" are false. Text that is no number gives 0, and
// "2048" as a size gives 2048 x 2048. Empty text must give an empty list, as `split` would make a
// list with one empty name of it.
template <typename T>
T fromText(const QString& text) {
    if constexpr (std::is_same_v<T, bool>)
        return text == "true";
    else if constexpr (std::is_same_v<T, int>)
        return text.toInt();
    else if constexpr (std::is_same_v<T, QSize>)
        return {text.toInt(), text.toInt()};
    else if constexpr (std::is_same_v<T, QStringList>)
        return text.isEmpty() ? QStringList() : text.split(kListSeparator);
    else
        return text;
}

// The reverse of `fromText`. A size is written as its width alone, so only a square one comes back
// unchanged.
template <typename T>
QString toText(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return value ? "true" : "false";
    else if constexpr (std::is_same_v<T, int>)
        return QString::number(value);
    else if constexpr (std::is_same_v<T, QSize>)
        return QString::number(value.width());
    else if constexpr (std::is_same_v<T, QStringList>)
        return value.join(kListSeparator);
    else
        return value;
}

} // namespace

ExportArguments ExportArguments::parse(const QStringList& arguments) {
    ExportArguments parsed;
    // Only keys are searched for a leading dash, so a value of "-1" is no option. A last key
    // without a value is checked, too, but not stored: "--help" alone sets `hasOption` and leaves
    // `params` empty. Of a key given twice, the later value stays.
    for (int key = 0; key < arguments.size(); key += 2) {
        parsed.hasOption |= arguments[key].startsWith('-');
        if (key + 1 < arguments.size())
            parsed.params.insert(arguments[key], arguments[key + 1]);
    }
    // Taken out, so that empty `params` mean that nothing but a project was given.
    parsed.projectPath = parsed.params.take(kProjectPathKey);
    return parsed;
}

ExportParams ExportParams::fromMap(const QMap<QString, QString>& params, const QStringList& layoutNames,
                                   const QString& currentLayoutName) {
    ExportParams read;
    // Only a starting value: "CheckedLayoutNames", if given, replaces it below. A missing key
    // reads as empty text here, and so as false.
    read.settings.checkedLayoutNames = fromText<bool>(params[kFromAssetComposerKey])
                                           ? layoutNames
                                           : QStringList{params.value(kCurrentLayoutKey, currentLayoutName)};
    visitKeys(read, [&]<typename T>(const QString& key, T& member) {
        // A key that is not given leaves the member's default alone, whereas an empty value is
        // converted and replaces it.
        if (params.contains(key))
            member = fromText<T>(params[key]);
    });
    return read;
}

QStringList ExportParams::toArguments(const QString& projectPath) const {
    QStringList arguments{kProjectPathKey, projectPath};
    visitKeys(*this, [&](const QString& key, const auto& member) {
        // An empty name is left out, because `fromMap` would take it as given and not fall back on
        // the project's current layout.
        if (key != kCurrentLayoutKey || !currentLayoutName.isEmpty())
            arguments << key << toText(member);
    });
    return arguments;
}

} // namespace tessarine::exporting
