#pragma once

/// Registers the fonts of the interface. Must be called before any text is drawn.
void useInterfaceFont();

/// Loads all weights of the font in advance.
void openInterfaceFont();
