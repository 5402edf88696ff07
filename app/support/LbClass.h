#pragma once

#include "Components.h"
#include "LbCipher.h"

class TStream;

class TLBBase : public TComponent {
    Q_OBJECT
};

class TLBBaseComponent : public TLBBase {
    Q_OBJECT
    Q_PROPERTY(QString Version READ Version WRITE SetVersion)

public:
    QString Version() const { return QStringLiteral("2.07"); }
    void SetVersion(const QString&) {} // forms may contain a version, which is ignored
};

// Digests what it is given; each call starts anew.
class TLbHash : public TLBBaseComponent {
    Q_OBJECT

public:
    virtual void DigestBuffer(const void* buffer, int size) = 0;
    virtual void DigestFile(const QString& fileName) = 0;
    virtual void DigestStream(TStream& stream) = 0; // from its position to its end
    virtual void DigestText(const QString& text) = 0;
};

class TLbMD5 : public TLbHash {
    Q_OBJECT

public:
    Q_INVOKABLE TLbMD5() = default;

    void DigestBuffer(const void* buffer, int size) override;
    void DigestFile(const QString& fileName) override;
    void DigestStream(TStream& stream) override;
    void DigestText(const QString& text) override;

    const TMD5Digest& GetDigest() const { return Digest_; }

private:
    TMD5Digest Digest_{};
};
