/*
 * Shows how a container is packed and reports which setting the user changed, without its value.
 * Whoever receives settingChanged can pass the setting to copySetting, which writes that one value
 * from its control into a container. Quality and optimization are stored as list indexes, the
 * texture size as the number in the list's text.
 */
#include "assetcomposer/views/panels/TContainerPropertiesWidget.h"

#include "assetcomposer/base/TResourcesContainer.h"

namespace tessarine::assets {

// The order of the quality and optimization entries is their stored meaning, so a new entry
// belongs at the end. Texture sizes are found by text and can be added anywhere.
TContainerPropertiesWidget::TContainerPropertiesWidget(QWidget* parent)
    : QWidget(parent), m_useTexture(checked<QCheckBox>("useTextureCheckBox", tr("Pack into texture"))),
      m_textureSize(comboBox("textureSizeComboBox", {"128", "256", "512", "1024", "2048", "4096", "8192"})),
      m_dynamic(named<QCheckBox>("makeDynamicCheckBox", tr("Dynamic"))),
      m_quality(comboBox("qualityComboBox", {tr("best"), tr("medium"), tr("low"), tr("ultra")})),
      m_optimization(comboBox("optimizationComboBox", {tr("size"), tr("speed")})) {
    QFormLayout* fields = form({{{}, m_useTexture},
                                {tr("Texture size"), m_textureSize},
                                {{}, m_dynamic},
                                {tr("Quality"), m_quality},
                                {tr("Optimization"), m_optimization}});
    setLayout(row({group("uiContainerParametersGroup", tr("Container parameters"), fields), kStretch}));

    // These two connections bypass the panel's own signals, so the size field and its label follow
    // the box even while showProperties fills it. The box starts checked, which matches their
    // enabled state.
    connect(m_useTexture, &QCheckBox::toggled, m_textureSize, &QWidget::setEnabled);
    connect(m_useTexture, &QCheckBox::toggled, fields->labelForField(m_textureSize), &QWidget::setEnabled);
    // Makes a slot that remembers its setting and ignores the new value that the control sends
    // along.
    const auto report = [this](Setting setting) { return [this, setting] { emit settingChanged(setting); }; };
    connect(m_useTexture, &QCheckBox::toggled, this, report(Setting::UseTexture));
    connect(m_dynamic, &QCheckBox::toggled, this, report(Setting::Dynamic));
    connect(m_textureSize, kComboBoxChanged, this, report(Setting::TextureSize));
    connect(m_quality, kComboBoxChanged, this, report(Setting::Quality));
    connect(m_optimization, kComboBoxChanged, this, report(Setting::Optimization));
}

void TContainerPropertiesWidget::showProperties(const TResourcesContainer& container) {
    const QSignalBlocker filling(this);
    showValue(*m_useTexture, container.useTexture());
    showValue(*m_dynamic, container.dynamic());
    showValue(*m_quality, container.quality());
    showValue(*m_optimization, container.optimization());
    // Shown by text, so showValue, which takes the value for an index, does not fit. 1024 is found
    // at index 3; 300 is not found, and the -1 becomes 0, which is "128".
    m_textureSize->setCurrentIndex(
        std::max(0, m_textureSize->findText(QString::number(container.textureSize().value()))));
    markOverridden(*m_textureSize, container.textureSize().overridden());
}

void TContainerPropertiesWidget::copySetting(Setting setting, TResourcesContainer& container) const {
    // Only the given setting is written, so the others keep what the container has. A new Setting
    // needs a case here and a connection in the constructor.
    switch (setting) {
    case Setting::UseTexture:
        return container.setUseTexture(m_useTexture->isChecked());
    case Setting::Dynamic:
        return container.setDynamic(m_dynamic->isChecked());
    case Setting::TextureSize:
        return container.setTextureSize(m_textureSize->currentText().toInt());
    case Setting::Quality:
        // A list with nothing chosen has the index -1, which is stored as 0.
        return container.setQuality(std::max(0, m_quality->currentIndex()));
    case Setting::Optimization:
        return container.setOptimization(std::max(0, m_optimization->currentIndex()));
    }
}

} // namespace tessarine::assets
