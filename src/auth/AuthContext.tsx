/** The sign-in state that every screen reads, with the operations that change it. */
import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { authPorts } from './authPorts';
import type { AuthCredentials, AuthTokens } from './credentials';
import { onHostRequireLogin, onTokensRotated } from './hostAuthBridge';
import { prefetchManagedKeys, type SignInOptions, signIn, signOut } from './signInOut';
import { onAuthExpired } from './tokenRefresh';

export type AuthContextValue = {
  isAuthenticated: boolean;
  /** Working with the local host without an account; a start with stored credentials may set both. */
  isLocalMode: boolean;
  /** Whether screens are open to the user, who is signed in or in local mode. */
  hasAppAccess: boolean;
  credentials: AuthCredentials | null;
  /** Settles when the credentials are stored and the sync engine has started. */
  login: (tokens: AuthTokens, options?: SignInOptions) => Promise<void>;
  /** Settles after the wipe; the app reloads. */
  logout: () => Promise<void>;
};

type AuthProviderProps = {
  children: ReactNode;
  /** The state that the app's start found. Later changes are ignored, also of `initialLocalMode`. */
  initialCredentials?: AuthCredentials | null;
  initialLocalMode?: boolean;
};

type AuthState = Pick<AuthContextValue, 'isAuthenticated' | 'isLocalMode' | 'credentials'>;

const SIGNED_OUT: AuthState = { isAuthenticated: false, isLocalMode: false, credentials: null };

const AuthContext = createContext<AuthContextValue | null>(null);

export function AuthProvider({
  children,
  initialCredentials = null,
  initialLocalMode = false,
}: AuthProviderProps) {
  const [state, setState] = useState<AuthState>({
    isAuthenticated: initialCredentials !== null,
    isLocalMode: initialLocalMode,
    credentials: initialCredentials,
  });

  useEffect(() => {
    const expire = () => {
      authPorts.syncSetLocalModeCredentials(null);
      setState(SIGNED_OUT);
    };
    const stops = [
      onTokensRotated((credentials) => {
        authPorts.syncSetLocalModeCredentials(credentials);
        setState(({ isLocalMode }) => ({ isAuthenticated: true, isLocalMode, credentials }));
      }),
      onAuthExpired(expire),
      onHostRequireLogin(expire),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, []);

  const { isAuthenticated } = state;
  useEffect(() => {
    if (isAuthenticated) prefetchManagedKeys();
  }, [isAuthenticated]);

  const value: AuthContextValue = {
    ...state,
    hasAppAccess: state.isAuthenticated || state.isLocalMode,
    login: (tokens, options = {}) =>
      signIn(tokens, options, (credentials) =>
        setState({ isAuthenticated: true, isLocalMode: false, credentials }),
      ),
    logout: () => signOut(() => setState(SIGNED_OUT)),
  };
  return <AuthContext value={value}>{children}</AuthContext>;
}

export function useAuth(): AuthContextValue {
  const value = use(AuthContext);
  if (!value) throw new Error('useAuth must be used within an AuthProvider');
  return value;
}
