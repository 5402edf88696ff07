#pragma once

#include "Program.h"
#include "StBase.h"

#include <optional>

class EStVersionInfoError : public EStException {
public:
    using EStException::EStException;
};

// Reads the version block of a file when it is asked for first.
class TStCustomVersionInfo : public TStComponent {
    Q_OBJECT

public:
    const QString& FileName() const { return FileName_; }
    void SetFileName(const QString& fileName); // empty: the program's own file

    void Create(TComponent* owner) override;

    // These raise EStVersionInfoError when the file has no version block or an incomplete one.
    const TVersionBlock& Block() const;
    QString LanguageName() const; // of the texts
    QString GetFileVersionText() const { return Block().Texts.value("FileVersion"); }
    double FileVersionNumber() const;            // "1.3.2.40" is 1.3; 0 when the text is no number
    QString NamedText(const QString& key) const; // raises when the block has no such key

private:
    QString FileName_;
    mutable std::optional<TVersionBlock> Block_;
};

class TStVersionInfo : public TStCustomVersionInfo {
    Q_OBJECT
    Q_PROPERTY(QString FileName READ FileName WRITE SetFileName)

public:
    Q_INVOKABLE TStVersionInfo() = default;
};
