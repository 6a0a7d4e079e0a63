#pragma once
#include <QString>

/// Encodes any ID as the name of a folder. Each folder with files of a learner has the name of the
/// learner's ID, so that all can be deleted with the account.
QString folderNameOf(const QString &id);
/// Deletes them wherever they are inside `folder`.
void deleteLearnerFolders(const QString &folder, const QString &userId);
