-- Other data of a long-time learner. `learner` holds the account.
update accounts set nickname = '민지', jlptLevel = 3 where id = (select id from learner);
update settings set sessionSize = 50, writingQuizEnabled = 1, writingQuizRatio = 10, notificationEnabled = 1, newCardOrder = 'oldest'
    where userId = (select id from learner);
update decks set goal = 50 where userId = (select id from learner);
insert into reports (userId, kind, subject, reading, detail, note, status, createdAt)
    select id, kind, subject, reading, detail, note, status, now(-86400 * ago) from learner, dictionary.reports order by dictionary.reports.rowid;
insert into activeDays select distinct userId, studyDate from reviews join learner on id = userId;
insert into surveys select learner.id, value, json_object('milestone', value, 'satQuiz', 4) from learner, json_each('[3, 7]');
insert into extensionRequests (requestId, clientName, userCode, expiresAt) values (newId(), 'Browser extension', 'QLT-482', now(86400));
