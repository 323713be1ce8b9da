#pragma once

#include <QTextBrowser>

namespace tessarine {

/// A window on the Markdown pages that ship beside the programs; few desktops have a program of their own for them.
class HelpBrowser : public QTextBrowser {
public:
    explicit HelpBrowser(QWidget* parent = nullptr);

    /// Shows a page of the documentation, such as "first-game.md".
    void showPage(const QString& page);

    void setSource(const QUrl& url) override;
    QVariant loadResource(int type, const QUrl& url) override;
};

} // namespace tessarine
