/*
 * Lets the user edit a project's pivot placement, border and two switches, starting from the
 * values passed in. The dialog keeps no reference to the project and writes nothing: the caller
 * reads options() and applies the result.
 */
#include "assetcomposer/app/dialogs/TProjectOptionsDialog.h"

#include "assetcomposer/base/resources/ImageParameters.h"
#include "common/ui/Controls.h"

#include <QLineEdit>

namespace tessarine::assets {

namespace {

// Puts Source Center at index 0 and Result Center at 1. options() casts the index back to the
// enum, so the captions must keep the order of the enumerators.
QComboBox* pivotChoice(const QString& name, PivotPlacement placement) {
    QComboBox* box =
        comboBox(name, {TProjectOptionsDialog::tr("Source Center"), TProjectOptionsDialog::tr("Result Center")});
    box->setCurrentIndex(placement == PivotPlacement::SourceCenter ? 0 : 1);
    return box;
}

} // namespace

TProjectOptionsDialog::TProjectOptionsDialog(const ProjectOptions& options, const QString& lastExportPath,
                                             QWidget* parent)
    : QDialog(parent, Qt::WindowStaysOnTopHint), m_horizontalPivot(pivotChoice("uiHorisontalPivot", options.hPivot)),
      m_verticalPivot(pivotChoice("uiVerticalPivot", options.vPivot)),
      m_border(spinBox("uiTransparentBorderSize", 0, kLargestNewBorder)),
      m_saveContainerDynamic(named<QCheckBox>(
          "saveContDynSettingCB", tr("Save container's \"Dynamic\" setting for imgs in this container(recommended)."))),
      m_showFontAlert(named<QCheckBox>("showFontAlerCB", tr("Show Font alert window"))) {
    setWindowTitle(tr("Options"));
    // The spin box holds values to its range, so a border above kLargestNewBorder is shown, and
    // given back, as that limit.
    m_border->setValue(options.vBorder);
    m_saveContainerDynamic->setChecked(options.contDynSave);
    m_saveContainerDynamic->setToolTip(
        tr("If you don't check this then you'll need to SAVE every time you want to start Viewer."));
    m_showFontAlert->setChecked(options.showFontAlert);
    auto* lastExport = named<QLineEdit>("lastExportPathLE", lastExportPath);
    // For information only: options() does not return the path.
    lastExport->setReadOnly(true);

    QLayout* project = form({{tr("Horisontal:"), m_horizontalPivot},
                             {tr("Vertical:"), m_verticalPivot},
                             {tr("Last export:"), lastExport},
                             {{}, m_saveContainerDynamic},
                             {{}, m_showFontAlert}});
    QLayout* cropping = form({{tr("Transparent border size:"), m_border}});
    setLayout(column(
        {tabs({{tr("Project Settings"), project}, {tr("Cropping Settings"), cropping}}), okCancelButtons(*this)}));
}

// Filled by position, so the order here must follow the fields of ProjectOptions; the last two are
// both bool, and swapping them would still compile.
ProjectOptions TProjectOptionsDialog::options() const {
    return {static_cast<PivotPlacement>(m_horizontalPivot->currentIndex()),
            static_cast<PivotPlacement>(m_verticalPivot->currentIndex()), m_border->value(),
            m_saveContainerDynamic->isChecked(), m_showFontAlert->isChecked()};
}

} // namespace tessarine::assets
