/*
 * Edits a font's id and its table of size factors by locale, and builds an HTML preview of a font
 * file. The id is reported as soon as it is entered, while the factors wait for "Apply" and are
 * then read with koefMap. Each table row pairs a key item with a spin box, which addKoefRow sets
 * up and koefMap relies on. fontPreview registers the file's content with Qt and writes pangrams
 * in the family it gets back.
 */
#include "assetcomposer/views/panels/TFontPropertiesWidget.h"

#include "common/files/qt/QtFiles.h"
#include "common/ui/DecimalSpinBox.h"
#include "common/ui/OpenEditor.h"
#include "common/ui/TextRoom.h"

#include <QDebug>
#include <QFontDatabase>
#include <QHeaderView>
#include <QLineEdit>
#include <QRawFont>
#include <QRegularExpression>
#include <QTableWidget>

namespace tessarine::assets {

namespace {

// ColumnCount is not a column but the number of them.
enum Column { Key, Value, ColumnCount };

// The limit for typing. showFontId raises it for a font that already has a higher id.
constexpr int kHighestTypedId = 99;
/// As many as "zh_Hant" has.
constexpr int kLocaleLetters = 7;
constexpr int kSmallPoints = 12;
constexpr int kMediumPoints = 18;
constexpr int kLargePoints = 24;
// In pixels, below the last line of each script.
constexpr int kGapBetweenScripts = 8;

// The first pangram is shown in the small and the large size, the other in the medium one.
struct Script {
    const char* title;
    const char* pangram;
    const char* otherPangram;
};

constexpr Script kScripts[] = {
    {"Cyrillic:", "Чушь: гид вёз кэб цапф, юный жмот съел хрящ.",
     "Чуєш їх, доцю, га? Кумедна ж ти, прощайся без ґольфів!"},
    {"West Europe:", "The quick brown fox jumps over the lazy dog.",
     "Dès Noël où un zéphyr haï me vêt de glaçons würmiens je dîne d’exquis rôtis de bœuf au kir à l’aÿ d’âge mûr & "
     "cætera!"},
    {"Central Europe:", "Příliš žluťoučký kůň úpěl ďábelské ódy", "Pójdźże, kiń tę chmurność w głąb flaszy!"},
};

/// Without its weight and slant, another font of the same family would be shown. The name comes from the font's file,
/// and must not end the quotes that it stands in.
QString styleOf(const QByteArray& fontFile, QString family) {
    // Control characters, double quotes and backslashes go, and the rest is escaped for HTML
    // below. A family named A"b & c ends up as Ab &amp; c.
    family.remove(QRegularExpression(R"([[:cntrl:]"\\])"));
    // Only weight and slant are read from it, so the size does not matter.
    const QRawFont font(fontFile, kSmallPoints);
    // Turns QFont's weight into one for CSS: on the scale where normal is 50, 50 gives 400 and 75
    // gives 600.
    constexpr int kCssWeightStep = 8;
    // The quotes are written as &quot; because this text goes into a style attribute that has
    // double quotes around it.
    return QString("font-family:&quot;%1&quot;;font-weight:%2;font-style:%3")
        .arg(family.toHtmlEscaped())
        .arg(font.weight() * kCssWeightStep)
        .arg(font.style() == QFont::StyleNormal ? "normal" : "italic");
}

QString paragraph(const QString& style, int points, const QString& text, int marginBelow = 0) {
    // Style and text are put in by one call. With one call each, a %4 inside the style would be
    // taken for the place of the text.
    return QString(R"(<p style=" margin-top:0px; margin-bottom:%1px;"><span style="font-size:%2pt;%3">%4</span></p>)")
        .arg(marginBelow)
        .arg(points)
        .arg(style, text.toHtmlEscaped());
}

} // namespace

TFontPropertiesWidget::TFontPropertiesWidget(Prompts& prompts, QWidget* parent)
    : QWidget(parent), m_prompts(prompts), m_identity(new IdentityLine(IdentityLine::UseCount)),
      m_fontId(spinBox("spinBox", 0, kHighestTypedId)), m_locale(named<QLineEdit>("leLocale")),
      m_table(named<QTableWidget>("twLocale", 0, ColumnCount)),
      m_apply(new ApplyButton("pbApply", tr("The new factors have not been applied. Apply them?"), [this] {
          // The factors go into a QVariantMap because QVariant can compare two of those by
          // content. The lambda reads m_table through koefMap, so m_table has to be declared, and
          // thus created, before m_apply.
          QVariantMap shown;
          const TFontResource::Coefficients koefs = koefMap();
          for (auto koef = koefs.begin(); koef != koefs.end(); ++koef)
              shown[koef.key()] = koef.value();
          return shown;
      })) {
    // Otherwise typing 12 would first claim the id 1.
    m_fontId->setKeyboardTracking(false);
    m_locale->setFixedWidth(widthOfLetters(*m_locale, kLocaleLetters));
    m_locale->setToolTip(tr("if empty - default value"));
    m_table->setHorizontalHeaderLabels({tr("locale"), tr("value")});
    m_table->horizontalHeader()->setStretchLastSection(true);
    auto* add = named<QPushButton>("pbLocale", tr("Add"));
    QWidget* koefs = group("groupBox", tr("Koef list:"),
                           column({row({new QLabel(tr("Koef Locale")), m_locale, add, m_apply, kStretch}), m_table}));
    setLayout(row({column({m_identity, form({{tr("Font Id:"), m_fontId}}), kStretch}), koefs}));

    connect(m_fontId, kSpinBoxChanged, this, &TFontPropertiesWidget::fontIdChanged);
    connect(add, &QPushButton::clicked, this, &TFontPropertiesWidget::addLocale);
    connect(m_apply, &QPushButton::clicked, this, &TFontPropertiesWidget::applyFontTableChanges);
}

void TFontPropertiesWidget::showProperties(const TFontResource& font) {
    const QSignalBlocker filling(this);
    m_identity->showResource(font);
    showFontId(font);
    m_apply->fill([&] {
        // Also deletes the spin boxes in the rows. This runs only when no edited factors wait for
        // "Apply".
        m_table->setRowCount(0);
        for (auto entry = font.coefficients().begin(); entry != font.coefficients().end(); ++entry)
            addKoefRow(entry.key(), entry.value());
    });
}

void TFontPropertiesWidget::commitPendingEdit() {
    // Reads the text typed so far, which emits fontIdChanged if it makes a new id.
    m_fontId->interpretText();
    commitOpenEditor(*m_table, AfterCommit::KeepEditor);
}

void TFontPropertiesWidget::showFontId(const TFontResource& font) {
    // On leaving, the blocker restores the state it found, so a call from showProperties does not
    // unblock the signals early.
    const QSignalBlocker filling(this);
    // Must come before setValue, which would otherwise cut an id of 150 down to 99. The next font
    // with a low id brings the limit back to 99.
    m_fontId->setMaximum(std::max(kHighestTypedId, font.fontId()));
    m_fontId->setValue(font.fontId());
}

// Rows koef 1.2, koef_de 0 and koef_de 0.9 give koef 1.2 and koef_de 0.9. Keys can repeat because
// the user can edit them in the table.
TFontResource::Coefficients TFontPropertiesWidget::koefMap() const {
    TFontResource::Coefficients koefs;
    for (int row = 0; row < m_table->rowCount(); ++row) {
        // A text of no size is of no use, so 0 takes a factor back.
        if (const double value = static_cast<QDoubleSpinBox*>(m_table->cellWidget(row, Value))->value(); value != 0)
            koefs[m_table->item(row, Key)->text()] = value;
    }
    return koefs;
}

QString TFontPropertiesWidget::fontPreview(const QString& fontFile) {
    // A file that cannot be read counts as empty. Registering it then fails, no family is found,
    // and the preview falls back to the application's default font.
    const QByteArray content = readFile(fontFile).valueOr({});
    // Keyed by content, so a file changed on disk is registered anew, and equal files share one
    // registration. A failed registration is remembered too and not tried again.
    if (!m_previewFonts.contains(content))
        m_previewFonts[content] = QFontDatabase::addApplicationFontFromData(content);
    const QStringList families = QFontDatabase::applicationFontFamilies(m_previewFonts[content]);
    qDebug() << "QFontDatabase::applicationFontFamilies : " << families;

    const QString style = styleOf(content, families.value(0, QFont().family()));
    // Puts the size in front of the text, as in "12: " and the pangram.
    const auto sample = [&](int points, const char* text, int marginBelow = 0) {
        return paragraph(style, points, QString::number(points) + ": " + text, marginBelow);
    };
    QString html;
    for (const auto& [title, pangram, otherPangram] : kScripts) {
        html += paragraph(style, kSmallPoints, title) + sample(kSmallPoints, pangram) +
                sample(kMediumPoints, otherPangram) + sample(kLargePoints, pangram, kGapBetweenScripts);
    }
    return html;
}

void TFontPropertiesWidget::addLocale() {
    const QString locale = m_locale->text();
    const QString key = locale.isEmpty() ? "koef" : "koef_" + locale;
    // Only the key column has items, as the values are cell widgets, so the search compares keys
    // alone. Case counts: koef_de and koef_DE can stand side by side.
    if (m_table->findItems(key, Qt::MatchExactly | Qt::MatchCaseSensitive).isEmpty())
        addKoefRow(key, 0);
    else
        m_prompts.warn(tr("Locale exist"),
                       locale.isEmpty() ? tr("Loacale already exist!") : tr("Loacale %1 already exist!").arg(key));
}

void TFontPropertiesWidget::addKoefRow(const QString& key, double value) {
    // The new row goes to the end and has to exist before its cells are set. The table takes
    // ownership of the item and the spin box.
    auto* field = new DecimalSpinBox;
    field->setValue(value);
    const int row = m_table->rowCount();
    m_table->insertRow(row);
    m_table->setItem(row, Key, new QTableWidgetItem(key));
    m_table->setCellWidget(row, Value, field);
}

} // namespace tessarine::assets
