#include "StVInfo.h"

#include "Numbers.h"
#include "Regional.h"
#include "StConst.h"

#include <QFileInfo>

namespace {

// Only the part before the second dot counts: "1.3.2.40" is 1.3.
double VersionNumber(QString text) {
    double number = 0;
    if (TextToFloat(text, number))
        return number;

    static constexpr int LastPlaceOfSecondDot = 5;
    text.replace('.', Regional().DecimalSeparator);
    const qsizetype firstDot = text.indexOf(Regional().DecimalSeparator);
    const qsizetype secondDot = text.indexOf(Regional().DecimalSeparator, firstDot + 1);
    if (firstDot >= 0 && secondDot >= 0 && secondDot <= LastPlaceOfSecondDot)
        text.truncate(secondDot);
    return TextToFloat(text, number) ? number : 0;
}

} // namespace

void TStCustomVersionInfo::Create(TComponent* owner) {
    TStComponent::Create(owner);
    FileName_ = ProgramFileName();
}

void TStCustomVersionInfo::SetFileName(const QString& fileName) {
    if (!fileName.isEmpty() && !QFileInfo(fileName).isFile())
        throw EStVersionInfoError(stscFileOpen);
    if (fileName != FileName_)
        Block_.reset();
    FileName_ = fileName.isEmpty() ? ProgramFileName() : fileName;
}

const TVersionBlock& TStCustomVersionInfo::Block() const {
    if (!Block_) {
        int error = 0;
        Block_ = ReadVersionBlock(FileName_, error);
        if (!Block_)
            throw EStVersionInfoError(error == ResourceTypeNotFound ? stscNoVerInfo : stscVerInfoFail);
        if (Block_->Translations.isEmpty()) {
            Block_.reset();
            throw EStVersionInfoError(stscVerInfoFail);
        }
    }
    return *Block_;
}

QString TStCustomVersionInfo::LanguageName() const {
    const QLocale& language = Block().Translations.first().Language;
    return QStringLiteral("%1 (%2)").arg(QLocale::languageToString(language.language()),
                                         QLocale::territoryToString(language.territory()));
}

double TStCustomVersionInfo::FileVersionNumber() const {
    return VersionNumber(GetFileVersionText());
}

QString TStCustomVersionInfo::NamedText(const QString& key) const {
    const auto& texts = Block().Texts;
    const auto found = texts.find(key);
    if (found == texts.end())
        throw EStVersionInfoError(stscBadVerInfoKey);
    return *found;
}
