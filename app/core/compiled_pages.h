#pragma once
#include <QByteArray>

/// The program and the libraries beside it as they are now, in short.
QByteArray thisBuild();
/// Qt keeps compiled pages on the disk and doesn't notice when a control that they stand on has
/// changed: such a page would end the program. So what another build has left there goes.
void forgetPagesOfOtherBuilds(const QByteArray &build);
