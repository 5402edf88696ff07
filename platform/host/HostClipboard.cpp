#include "HostClipboard.h"

#include "Text.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

static const QString PictureType = QStringLiteral("application/x-tovrin-picture");
static const QString TextType = QStringLiteral("application/x-tovrin-text"); // with its own line breaks

static QString TextOf(const QMimeData& data) {
    return data.hasFormat(TextType) ? QString::fromUtf8(data.data(TextType)) : data.text();
}

TClipboardContent ReadClipboard() {
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    if (!data)
        return {};
    return {TextOf(*data), qvariant_cast<QImage>(data->imageData()), data->data(PictureType)};
}

QString ReadClipboardText() {
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    return data ? TextOf(*data) : QString();
}

void WriteClipboard(const TClipboardContent& content) {
    auto* data = new QMimeData;
    if (!content.Text.isEmpty()) {
        data->setText(SplitAtLineBreaks(content.Text).join('\n'));
        data->setData(TextType, content.Text.toUtf8());
    }
    if (!content.Image.isNull())
        data->setImageData(content.Image);
    if (!content.Picture.isEmpty())
        data->setData(PictureType, content.Picture);
    QGuiApplication::clipboard()->setMimeData(data);
}
