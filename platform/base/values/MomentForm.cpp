#include "MomentForm.h"

#include <QRegularExpression>

#include <cmath>

std::optional<TMomentForm> TMomentForm::Of(const QString& sample) {
    static const QString day = "\\d{4}([-/.])\\d\\d?\\1\\d\\d?([T ]?)";
    static const QString time = "\\d\\d?:\\d\\d(:\\d\\d)?([.]\\d+)?(Z|[-+]\\d\\d:?\\d\\d)?";
    static const QRegularExpression ofFiles("^(?:" + day + ")?(?:" + time + ")?$");
    const auto found = ofFiles.match(sample);
    if (!found.hasMatch())
        return std::nullopt;
    TMomentForm form;
    form.HasDay = found.hasCaptured(1);
    form.HasTime = sample.contains(':');
    if (form.HasDay)
        form.DaySeparator = found.captured(1);
    if (form.HasDay && form.HasTime)
        form.Gap = found.captured(2);
    form.HasSeconds = !form.HasTime || found.hasCaptured(3);
    form.HasFractions = found.hasCaptured(4);
    form.Zone = found.captured(5);
    return form;
}

QString TMomentForm::Write(TDateTime moment) const {
    const TTimeStamp parts = TTimeStamp::FromDateTime(moment);
    const bool hasDay = HasDay || std::trunc(moment) != 0;
    const QString day =
        QString::asprintf("%04d-%02d-%02d", parts.Year, parts.Month, parts.Day).replace('-', DaySeparator);
    if (hasDay && !HasTime && std::trunc(moment) == moment)
        return day;
    QString time = QString::asprintf("%02d:%02d", parts.Hour, parts.Minute);
    if (HasSeconds || parts.Second > 0 || parts.Fractions > 0)
        time += QString::asprintf(":%02d", parts.Second);
    if (HasFractions || parts.Fractions > 0)
        time += QString::asprintf(".%03d", parts.Fractions);
    return (hasDay ? day + Gap : QString()) + time + Zone;
}
