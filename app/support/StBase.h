#pragma once

#include "Components.h"
#include "Exceptions.h"

// An error with a number, which decides about its message.
class EStException : public Exception {
public:
    explicit EStException(int code);

    int ErrorCode() const { return Code_; }

private:
    int Code_;
};

// The base of the support components.
class TStComponent : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Version READ Version WRITE SetVersion)

public:
    QString Version() const { return QStringLiteral("4.03"); }
    void SetVersion(const QString&) {} // forms may contain a version, which is ignored
};
