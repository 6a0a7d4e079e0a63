#pragma once

/// Makes the fonts of the interface known to this process. Call it before the first text is drawn.
void useInterfaceFont();

/// Opens it in all its weights, which the first text would wait for.
void openInterfaceFont();
