#include "HostClipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

static const QString PictureType = QStringLiteral("application/x-tovrin-picture");

TClipboardContent ReadClipboard() {
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    if (!data)
        return {};
    return {data->text(), qvariant_cast<QImage>(data->imageData()), data->data(PictureType)};
}

void WriteClipboard(const TClipboardContent& content) {
    auto* data = new QMimeData;
    if (!content.Text.isEmpty())
        data->setText(content.Text);
    if (!content.Image.isNull())
        data->setImageData(content.Image);
    if (!content.Picture.isEmpty())
        data->setData(PictureType, content.Picture);
    QGuiApplication::clipboard()->setMimeData(data);
}
