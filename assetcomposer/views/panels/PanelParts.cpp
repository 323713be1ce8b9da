/*
 * Builds small widgets for resource panels: labels for id and use count, the figures of a picture
 * file, a pivot editor, an apply button and two helpers for single controls. They do not depend on
 * one another and take their values through calls such as showResource(), showFile() and
 * showPivot(). PivotBox stays silent when its pivot is set by such a call; pivotEdited comes only
 * from its fields and its grid.
 */
#include "assetcomposer/views/panels/PanelParts.h"

#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/views/PivotGrid.h"

#include <QFileInfo>

namespace tessarine::assets {

namespace {

constexpr int kLargestFigure = 100'000'000;
constexpr int kPivotLimit = 99'999;
constexpr int kLargestTextureMode = 100;

struct SizeUnit {
    double bytes;
    const char* suffix;
    int decimals;
};

// Takes the first unit that fits, so the table must run from large to small: 1536 bytes match Kb
// and show as 1.5. Raising the size to at least 1 lets an empty file match the last entry.
const SizeUnit& unitFor(double bytes) {
    static constexpr SizeUnit kUnits[] = {{1024 * 1024, " Mb", 1}, {1024, " Kb", 1}, {1, " byte", 0}};
    return *std::ranges::find_if(kUnits, [&](const SizeUnit& unit) { return unit.bytes <= std::max(bytes, 1.0); });
}

} // namespace

IdentityLine::IdentityLine(Field fields)
    : m_id(named<QLabel>("idLable", tr("Id : 0"))), m_useCount(named<QLabel>("uiUseCountLabel", tr("Use Count: 0"))) {
    setLayout(row({m_id, m_useCount, kStretch}));
    layout()->setContentsMargins({});
    layout()->setSpacing(fontMetrics().height());
    // Both labels are made and filled in any case; the bits of fields decide which are visible.
    m_id->setVisible(fields & Id);
    m_useCount->setVisible(fields & UseCount);
}

void IdentityLine::showResource(const TBaseResource& resource) {
    m_id->setText(tr("Id: %1").arg(resource.id()));
    m_useCount->setText(tr("Use Count: %1").arg(resource.use()));
}

PictureInfoBox::PictureInfoBox(const QString& title, const QString& namePrefix)
    : QGroupBox(title), m_width(spinBox(namePrefix + "Width", 0, kLargestFigure, " px")),
      m_height(spinBox(namePrefix + "Height", 0, kLargestFigure, " px")),
      m_fileSize(doubleSpinBox(namePrefix + "Disksize", 0, kLargestFigure, 1)) {
    makeDisplay(*m_width);
    makeDisplay(*m_height);
    makeDisplay(*m_fileSize);
    setLayout(form({{tr("Width:"), m_width}, {tr("Height:"), m_height}, {tr("File size:"), m_fileSize}}));
}

void PictureInfoBox::showFile(const QString& path) {
    // QSize() is -1 by -1, so the floor turns a missing picture into 0 by 0.
    const QSize size = (path.isEmpty() ? QSize() : pictureSize(path)).expandedTo({0, 0});
    m_width->setValue(size.width());
    m_height->setValue(size.height());

    const auto bytes = static_cast<double>(QFileInfo(path).size());
    const SizeUnit& unit = unitFor(bytes);
    // Decimals come before the value, because a double spin box rounds what it is given: with
    // none, 1.5 would become 2.
    m_fileSize->setDecimals(unit.decimals);
    m_fileSize->setSuffix(unit.suffix);
    m_fileSize->setValue(bytes / unit.bytes);
}

PivotBox::PivotBox(const QString& title, const QString& namePrefix, const QString& label, QLayout* options)
    : QGroupBox(title), m_x(spinBox(namePrefix + "X", -kPivotLimit, kPivotLimit)),
      m_y(spinBox(namePrefix + "Y", -kPivotLimit, kPivotLimit)), m_toggle(named<QPushButton>("button_pivot_toggle")),
      m_grid(new PivotGrid) {
    QBoxLayout* fields = label.isEmpty() ? row({new QLabel(tr("X:")), m_x, new QLabel(tr("Y:")), m_y, m_toggle})
                                         : row({new QLabel(label), m_x, m_y, m_toggle});
    setLayout(options ? column({fields, options, m_grid, kStretch}) : column({fields, m_grid, kStretch}));
    setEditing(false);

    connect(m_toggle, &QPushButton::clicked, this, [this] {
        setEditing(!m_editing);
        emit EditPivotToggle(m_editing);
    });
    for (QSpinBox* field : {m_x, m_y}) {
        connect(field, kSpinBoxChanged, this, [this] {
            updateGrid();
            emit pivotEdited(pivot());
        });
    }
    connect(m_grid, &PivotGrid::anchorChosen, this, [this](PivotAnchor anchor) {
        // Sets both fields quietly and then signals once, so no listener sees a pivot with only
        // one new coordinate. m_area has a value here because updateGrid() enables the grid only
        // with an area.
        showPivot(anchorPoint(anchor, *m_area));
        emit pivotEdited(pivot());
    });
}

void PivotBox::showPivot(QPoint pivot) {
    setQuietly(*m_x, pivot.x());
    setQuietly(*m_y, pivot.y());
    updateGrid();
}

void PivotBox::setArea(std::optional<QSize> area) {
    m_area = area;
    updateGrid();
}

QPoint PivotBox::pivot() const {
    return {m_x->value(), m_y->value()};
}

void PivotBox::setEditing(bool editing) {
    m_editing = editing;
    m_toggle->setText(editing ? tr("Save") : tr("Edit"));
    m_x->setReadOnly(!editing);
    m_y->setReadOnly(!editing);
    updateGrid();
}

void PivotBox::updateGrid() {
    m_grid->setEnabled(m_editing && m_area);
    if (m_area)
        m_grid->highlight(pivot(), *m_area);
    else
        m_grid->clearPivotHighlight();
}

// m_applied starts from the member m_read, as the parameter has been moved from by then; m_read
// must therefore be declared before m_applied.
ApplyButton::ApplyButton(const QString& name, const QString& question, std::function<QVariant()> read)
    : QPushButton(tr("Apply")), m_question(question), m_read(std::move(read)), m_applied(m_read()) {
    setObjectName(name);
    connect(this, &QPushButton::clicked, this, &ApplyButton::giveUp);
}

// Skips show altogether while isAwaited() holds, so new content does not reach the controls then.
void ApplyButton::fill(const std::function<void()>& show) {
    if (isAwaited())
        return;
    show();
    giveUp();
}

void markOverridden(QWidget& control, bool overridden) {
    // An empty palette sets no roles of its own, so passing it makes the control inherit its
    // colours again.
    QPalette palette;
    if (overridden) {
        for (QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
            palette.setColor(role, Qt::blue);
    }
    control.setPalette(palette);
}

QSpinBox* textureModeField(const QString& name) {
    QSpinBox* field = spinBox(name, -1, kLargestTextureMode);
    // A new spin box starts at 0, which lies within this range.
    field->setValue(-1);
    return field;
}

} // namespace tessarine::assets
