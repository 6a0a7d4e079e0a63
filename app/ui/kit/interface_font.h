#pragma once

/// Makes the fonts of the interface known to this process. Call it before the first text is drawn.
void useInterfaceFont();
