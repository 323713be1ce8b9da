/*
 * Builds the analyser's text report from the resource tree, and leads from one of its lines back
 * to a resource. `runAnalysis` joins the chosen sections in a fixed order; the counts and the name
 * check cover the whole project, the container checks only its first base. `resourceOfLine` has
 * nothing but the text to go by, so the wording of the lines and its search must change together.
 */
#include "assetcomposer/base/commands/AnalyserReport.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/resources/TImageResource.h"

#include <QHash>

#include <functional>

namespace tessarine::assets {

namespace {

constexpr int kSeparatorLength = 40;
// `checkNames` and `checkContainers` spell this label out in their own texts; all of them must
// agree, or no line leads to its resource.
constexpr char kIdLabel[] = "objid = ";

struct Kind {
    QString name;
    // Empty for the kind that takes in the types without an entry of their own.
    std::optional<ItemType> type;
    /// The file suffixes that are listed, and under which of them any other is counted.
    QStringList formats;
    QString otherFormats;
};

// The order is that of the report. The catch-all must stay last, because `kindOf` falls back on
// the last entry.
const std::vector<Kind>& kinds() {
    static const std::vector<Kind> all{
        {"ANIMATION", ItemType::Animation},
        {"IMAGE", ItemType::Image, {"png", "jpg", "jpeg", "unknown"}, "unknown"},
        {"CONTAINER", ItemType::Container},
        {"FONT", ItemType::Font},
        {"MODEL", ItemType::Model},
        {"SOUND", ItemType::Sound, {"mp3", "ogg"}},
        {"VIDEO", ItemType::Video, {"mp4", "ogv", "wmv"}, "mp4"},
        {"UNKNOWN", std::nullopt},
    };
    return all;
}

const Kind& kindOf(const TTreeItem& item) {
    const auto found = std::ranges::find(kinds(), std::optional(item.type()), &Kind::type);
    return found != kinds().end() ? *found : kinds().back();
}

QString heading(const QString& title) {
    const QString separator(kSeparatorLength, '=');
    return separator + title + separator;
}

/// One line for each name, with the "=" signs below each other.
QString countLine(const QString& name, const QStringList& names, int count) {
    // `names` must not be empty, since the maximum of nothing is undefined. Among the kinds the
    // longest name has nine letters, so "IMAGE" gets four spaces before it.
    return name.rightJustified(std::ranges::max(names, {}, &QString::size).size()) + " = " + QString::number(count);
}

// Needs a project with a base, which `runAnalysis` has checked.
QStringList countResources(TProject& project, bool withFormats) {
    QHash<QString, int> counts;
    int total = 0;
    for (const TTreeItem* item : project.all<TTreeItem>()) {
        const auto* resource = dynamic_cast<const TBaseResource*>(item);
        if (!resource && item->type() != ItemType::Container)
            continue;
        const Kind& kind = kindOf(*item);
        ++total;
        ++counts[kind.name];
        const QString suffix = resource ? QFileInfo(resource->fileName()).suffix().toLower() : QString();
        // "a.PNG" counts as "IMAGE.png" and "a.gif" as "IMAGE.unknown". A sound with the suffix
        // "wav" goes under "SOUND.", which gets no line, so it shows only in the count of its
        // kind.
        ++counts[kind.name + '.' + (kind.formats.contains(suffix) ? suffix : kind.otherFormats)];
    }

    QStringList lines{heading(" Number of resources "), QString("Max id = %1").arg(project.firstBase()->maxIntId()),
                      QString("Total number of objects = %1").arg(total)};
    QStringList kindNames;
    std::ranges::transform(kinds(), std::back_inserter(kindNames), &Kind::name);
    for (const Kind& kind : kinds()) {
        // `value` gives 0 for a kind that never came up, so each kind has its line.
        lines << countLine(kind.name, kindNames, counts.value(kind.name));
        for (const QString& format : withFormats ? kind.formats : QStringList())
            lines << '>' + countLine(format, kind.formats, counts.value(kind.name + '.' + format));
    }
    return lines;
}

QStringList checkNames(TProject& project) {
    QStringList lines{heading(" Resources with non latin symbols in name ")};
    for (const TBaseResource* resource : project.all<TBaseResource>()) {
        if (!isAscii(resource->name())) {
            lines << QString("Object with path %1 and name %2 has symbols that is not latin. objid = %3")
                         .arg(resource->path(), resource->name(), QString::number(resource->id()));
        }
    }
    return lines;
}

/// For each container its caption, then the images in it that are at fault.
QStringList checkContainers(TRootBase& base, const QString& title,
                            const std::function<QString(const TResourcesContainer&)>& caption,
                            const std::function<bool(const TResourcesContainer&, const TFrame&)>& atFault) {
    QStringList lines{heading(title)};
    for (TResourcesContainer* container : base.all<TResourcesContainer>()) {
        QStringList faults;
        for (const TImageResource* image : container->all<TImageResource>()) {
            if (atFault(*container, image->frame())) {
                faults << QString("Path %1 name %2 objid = %3")
                              .arg(image->filePath(), image->name(), QString::number(image->id()));
            }
        }
        // "none" shows that the container was examined and had no faults.
        lines << caption(*container) << (faults.isEmpty() ? QStringList("none") : faults);
    }
    return lines;
}

} // namespace

QStringList runAnalysis(TProject& project, const AnalyserOptions& options) {
    TRootBase* base = project.firstBase();
    if (!base)
        return {};
    QStringList lines;
    if (options.objects)
        lines << countResources(project, options.objectTypes);
    if (options.latin)
        lines << checkNames(project);
    if (options.dynamic) {
        // `std::function` can call a member pointer on its argument, so `name` serves as the
        // caption without a lambda.
        lines << checkContainers(*base, "'dynamic' flag of imgs is not the same as container", &TTreeItem::name,
                                 [](const TResourcesContainer& container, const TFrame& frame) {
                                     return frame.dyn.value() != container.dynamic().value();
                                 });
    }
    if (options.containerSize) {
        lines << checkContainers(
            *base, "image size larger than the container size",
            [](const TResourcesContainer& container) {
                return QString("%1 Size: %2").arg(container.name(), QString::number(container.textureSize().value()));
            },
            [](const TResourcesContainer& container, const TFrame& frame) {
                // `bs` counts on both sides, and an exact fit is allowed. With `cw` 1020, `ch` 500
                // and `bs` 2 the sum is 1024, which fits a size of 1024; with `bs` 3 it is 1026
                // and the image is listed. The sum is formed in 64 bits.
                return std::max(frame.cw, frame.ch) + qint64{2} * frame.bs > container.textureSize().value();
            });
    }
    return lines;
}

TBaseResource* resourceOfLine(TProject& project, const QString& line) {
    bool isNumber = false;
    const int id = line.section(kIdLabel, -1).toInt(&isNumber);
    // Without the label `section` returns the whole line, and a bare number would pass for an id.
    if (!line.contains(kIdLabel) || !isNumber)
        return nullptr;
    // Each base counts its own ids. Its folders may have been renamed since.
    const std::vector<TBaseResource*> resources = project.all<TBaseResource>();
    // The three forms are a path that ends at the base, a path below it, and a file path from the
    // container checks. The characters around the base's path keep "ui" from matching "ui2/" or
    // "gui/".
    const auto named = std::ranges::find_if(resources, [&](const TBaseResource* resource) {
        const TRootBase& base = resource->rootBase();
        return resource->id() == id &&
               (line.contains(' ' + base.path() + " and ") || line.contains(' ' + base.path() + '/') ||
                line.contains(base.directory() + '/'));
    });
    return named != resources.end() ? *named : nullptr;
}

} // namespace tessarine::assets
