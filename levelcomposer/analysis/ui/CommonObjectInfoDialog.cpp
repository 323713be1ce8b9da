/*
 * Shows two read-only fields with the texture memory of a screen in bytes and megabytes, once from
 * its plain pixel count and once from the count for power-of-two sides.
 */
#include "levelcomposer/analysis/ui/CommonObjectInfoDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/analysis/LayoutChecks.h"

namespace tessarine::level {
namespace {

// Only measured, not shown: each field becomes at least as wide as this text in its own font.
constexpr char kWidestSize[] = "9999999999 (9999.9999 mB)  ";

} // namespace

CommonObjectInfoDialog::CommonObjectInfoDialog(const Screen* screen, QWidget* parent) : QDialog(parent) {
    const TextureArea area = screen ? screen->getTextureArea() : TextureArea();
    const auto field = [screen](const char* name, qint64 pixels) {
        // The area counts pixels, so 1000 pixels give 1000 * kBytesPerPixel bytes. Both parts of
        // the text come from this one number.
        const qint64 bytes = pixels * kBytesPerPixel;
        QLineEdit* line = withName(
            readOnlyLine(screen ? QString("%1 (%2 mB)").arg(bytes).arg(megabytesText(bytes)) : QString()), name);
        line->setMinimumWidth(line->fontMetrics().horizontalAdvance(kWidestSize));
        return line;
    };
    QWidget* sizes = formWidget(
        {{tr("Размер памяти занимаемой текстурами"), field("scrMemSize", area.pixels)},
         {tr("Размер памяти занимаемой текстурами, с учетом степени 2"), field("scrMemSizePow2", area.pow2Pixels)}});
    // In a title a single "&" would mark a shortcut.
    const QString title = screen ? QString(screen->getName()).replace('&', "&&") : QString();
    fillDialog(*this, tr("Общие свойства обьекта"), {withName(group(title, {sizes}), "groupBox")});
}

} // namespace tessarine::level
