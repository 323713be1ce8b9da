#pragma once

#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/views/panels/PanelParts.h"
#include "common/environment/Prompts.h"

class QLineEdit;
class QTableWidget;

namespace tessarine::assets {

/// The panel of a font: its font id and its size coefficients by locale.
class TFontPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit TFontPropertiesWidget(Prompts& prompts, QWidget* parent = nullptr);

    void showProperties(const TFontResource& font);
    /// Shows the id alone, and leaves coefficients that are not applied yet.
    void showFontId(const TFontResource& font);
    /// Takes over an id or a locale that is being typed.
    void commitPendingEdit();
    /// The table as it stands; of rows with one key, the last wins. A row that was added and not filled in does not
    /// count, as a factor of 0 would hide the game's texts.
    [[nodiscard]] TFontResource::Coefficients koefMap() const;

    /// Pangrams in that font, as HTML.
    [[nodiscard]] QString fontPreview(const QString& fontFile);

signals:
    void fontIdChanged(int id);
    void applyFontTableChanges();

private:
    void addLocale();
    void addKoefRow(const QString& key, double value);

    Prompts& m_prompts;
    IdentityLine* m_identity;
    QSpinBox* m_fontId;
    QLineEdit* m_locale;
    QTableWidget* m_table;
    ApplyButton* m_apply;
    /// By the content of their files. They stay registered: Qt could show the next font in the letters of a removed
    /// one.
    QHash<QByteArray, int> m_previewFonts;
};

} // namespace tessarine::assets
